#pragma once

#include "core/systems/MonoSingleton.h"

#include <optional>

namespace Zephrun {

class PlayerStateWriter;

// Picks the product that a pop-up offers to the player. Each offer appears a few times, until it is bought.
class TargettedOfferManager : public MonoSingleton<TargettedOfferManager> {
    REFLECTED
public:
    struct Offer {
        REFLECTED_RECORD
        std::string AsString() const;
        friend bool operator==(const Offer&, const Offer&) = default;

        std::string ProductId; // empty for an unused entry
        bool isBlank = false;  // counts like an offer, but is never shown; for comparing groups of players
        int32_t Discount = 0;  // percent; only shown
        int32_t ImpressionsToShow = 3;
    };

    // The offer that DetermineCurrentOffer has chosen.
    const std::optional<Offer>& CurrentOffer() const { return m_currentOffer; }
    // Chooses the offer to show now, and counts it as shown. There may be none.
    const std::optional<Offer>& DetermineCurrentOffer();
    std::optional<Offer> FindAvailableOffer(std::string_view productId) const;
    static bool CanShowOffer(std::string_view productId, int32_t maxImpressions);
    std::optional<Offer> SelectNewOffer() const;
    // Call this for every product that the player buys. An offer that was bought is not shown again.
    static void RecordPurchase(std::string_view productId, PlayerStateWriter& writer);
    // Forgets what was shown or bought in earlier campaigns.
    void HandleHistoryReset() const;

private:
    std::vector<Offer> m_availableOffers;
    // The ids of the campaign. Changing one clears the history in every profile.
    int32_t m_impressionHistoryID = 0;
    int32_t m_purchaseHistoryID = 0;
    std::optional<Offer> m_currentOffer;
};

} // namespace Zephrun
