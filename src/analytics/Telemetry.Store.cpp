#include "analytics/Telemetry.h"

namespace Zephrun {

// PENDING: Telemetry. Placeholders.
void Telemetry::A2_BenefitGranted(const VendorProduct& /*product*/, int32_t /*quantity*/,
                                  const Vendor::VendorContext* /*context*/, ProvideContentSource /*source*/,
                                  std::string_view /*benefitSource*/) {}
void Telemetry::A3_BenefitUsed(const VendorProduct& /*product*/, int32_t /*quantity*/,
                               const Vendor::VendorContext& /*context*/, std::string_view /*source*/) {}
void Telemetry::A5_InAppPurchaseCompleted(const IAPTransactionInfo& /*iapData*/,
                                          bool /*isAutoSuggestedPurchase*/) {}
void Telemetry::A11_MysteryBoxOpened() {}
void Telemetry::A12_IncentivisedAdRewarded(const VendorProduct& /*product*/, int32_t /*quantity*/,
                                           std::string_view /*provider*/) {}
void Telemetry::A28_TargettedOfferAction(std::string_view /*actionType*/, std::string_view /*productId*/,
                                         bool /*isBlank*/) {}
void Telemetry::TurboChargerClosed(int32_t /*videosWatched*/) {}
void Telemetry::MerchandiseButtonPressed() {}

} // namespace Zephrun
