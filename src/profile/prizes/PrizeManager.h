#pragma once

#include "shell/text/LanguageStringIdentifierFwd.h"
#include "store/Vendor.h"

namespace platform {
class Picture;
}

namespace Zephrun {

// Grants the prizes of the profile (missions, daily bonuses, prize boxes and so on) through the store, and
// logs them for the page that reveals them.
class PrizeManager : public MonoSingleton<PrizeManager> {
    REFLECTED
public:
    struct PrizeLogItem {
        std::string ProductId;
        int32_t Quantity;
        // The request to the store. After the grant, its metadata is the character or sprite that was given.
        std::shared_ptr<const Vendor::RewardContext> Context;
    };

    // --- Granting. A missing manager grants, but does not log. ---

    // With `showPopup`, a sprite opens the dialog that reveals it.
    static void AwardPrizeType(const std::string& productId, int32_t prizeValue, PlayerStateWriter& writer,
                               bool showPopup);
    static void AwardPrize(const std::string& productId, int32_t prizeValue, bool showPopup,
                           PlayerStateWriter& writer) {
        AwardPrizeType(productId, prizeValue, writer, showPopup);
    }
    // Opens that dialog. This is a Vendor::OnPurchaseComplete.
    static bool AwardSpritePopup(bool success, PlayerStateWriter* writer, Vendor::VendorContext* context);

    // --- The log ---

    // The prizes since the last claim in the inbox, each box before its contents. It is not saved.
    const std::vector<PrizeLogItem>& PrizeLog() const { return m_prizeLog; }
    static void ResetPrizeLog();

    // --- The look of a prize box. Null, empty or None for any other product. ---

    static std::shared_ptr<Picture> ProductIdToPrizeImage(std::string_view productId);
    static std::string ProductIdToPrizeText(std::string_view productId);
    static LanguageStringIdentifier ProductIdToPrizeTextIdentifier(std::string_view productId);

    // --- The look of any product: that of its prize box, or else the one in the store's catalogue ---

    static std::shared_ptr<Picture> FindPicture(std::string_view productId);
    static std::string FindName(std::string_view productId);

private:
    std::vector<PrizeLogItem> m_prizeLog;
};

} // namespace Zephrun
