#include "store/offers/TargettedOfferManager.h"

#include "platform/objects/Random.h"
#include "platform/text/Format.h"
#include "profile/PlayerStateWriter.h"

namespace Zephrun {

DESCRIBE_RECORD(TargettedOfferManager::Offer, ProductId, isBlank, Discount, ImpressionsToShow)
DESCRIBE(TargettedOfferManager, MonoSingleton<TargettedOfferManager>, m_availableOffers,
         m_impressionHistoryID, m_purchaseHistoryID)

namespace {

int32_t CountIn(const TextMap<int32_t>& history, std::string_view productId) {
    const auto entry = history.find(productId);
    return entry == history.end() ? 0 : entry->second;
}

} // namespace

std::string TargettedOfferManager::Offer::AsString() const {
    return Format("ProductId: {0}, isBlank: {1}, discount: {2}, ImpressionsToShow: {3}", ProductId, isBlank,
                  Discount, ImpressionsToShow);
}

std::optional<TargettedOfferManager::Offer>
TargettedOfferManager::FindAvailableOffer(std::string_view productId) const {
    const auto offer = std::ranges::find(m_availableOffers, productId, &Offer::ProductId);
    return productId.empty() || offer == m_availableOffers.end() ? std::nullopt : std::optional(*offer);
}

bool TargettedOfferManager::CanShowOffer(std::string_view productId, int32_t maxImpressions) {
    const PlayerState& profile = *PlayerState::Instance();
    return CountIn(profile.TargettedOfferPurchaseHistory, productId) <= 0 &&
           CountIn(profile.TargettedOfferImpressionHistory, productId) < maxImpressions;
}

std::optional<TargettedOfferManager::Offer> TargettedOfferManager::SelectNewOffer() const {
    std::vector<Offer> candidates;
    std::ranges::copy_if(m_availableOffers, std::back_inserter(candidates), [](const Offer& offer) {
        return !offer.ProductId.empty() && CanShowOffer(offer.ProductId, offer.ImpressionsToShow);
    });
    if (candidates.empty()) return {};
    return candidates[static_cast<std::size_t>(Random::Range(0, static_cast<int>(candidates.size())))];
}

void TargettedOfferManager::RecordPurchase(std::string_view productId, PlayerStateWriter& writer) {
    if (NotNull() && Instance()->FindAvailableOffer(productId))
        writer.PlayerState.IncreaseTargettedOfferPurchaseHistory(productId);
}

void TargettedOfferManager::HandleHistoryReset() const {
    const PlayerState& profile = *PlayerState::Instance();
    const bool isNewImpressionId = profile.TargettedOfferImpressionID != m_impressionHistoryID;
    const bool isNewPurchaseId = profile.TargettedOfferPurchaseID != m_purchaseHistoryID;
    if (!isNewImpressionId && !isNewPurchaseId) return;
    NonCriticalPlayerStateWriter writer;
    writer.PlayerState.SetCurrentTargettedOffer(std::nullopt);
    if (isNewImpressionId) {
        writer.PlayerState.SetTargettedOfferImpressionID(m_impressionHistoryID);
        writer.PlayerState.ResetTargettedOfferImpressionHistory();
    }
    if (isNewPurchaseId) {
        writer.PlayerState.SetTargettedOfferPurchaseID(m_purchaseHistoryID);
        writer.PlayerState.ResetTargettedOfferPurchaseHistory();
    }
}

const std::optional<TargettedOfferManager::Offer>& TargettedOfferManager::DetermineCurrentOffer() {
    HandleHistoryReset();
    // The offer survives a restart.
    if (!m_currentOffer)
        m_currentOffer = FindAvailableOffer(PlayerState::Instance()->CurrentTargettedOffer.value_or(""));
    if (!m_currentOffer || !CanShowOffer(m_currentOffer->ProductId, m_currentOffer->ImpressionsToShow))
        m_currentOffer = SelectNewOffer();

    PlayerStateWriter writer("Targeted Offer Save Impressions");
    writer.PlayerState.SetCurrentTargettedOffer(m_currentOffer ? std::optional(m_currentOffer->ProductId)
                                                               : std::nullopt);
    if (m_currentOffer) writer.PlayerState.IncreaseTargettedOfferImpressionHistory(m_currentOffer->ProductId);
    writer.Dispose();
    return m_currentOffer;
}

} // namespace Zephrun
