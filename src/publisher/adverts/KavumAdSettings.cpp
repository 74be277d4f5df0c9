/*
 * Answers by name whether an advert format or an interstitial type is enabled, from the device's
 * support for adverts and from whether the player has paid. Names must match exactly, and an
 * unknown one counts as disabled.
 */
#include "publisher/adverts/KavumAdSettings.h"

#include "core/log/PQOutput.h"
#include "profile/PlayerStats.h"
#include "shell/device/SupportedFeatures.h"
#include "store/Vendor.h"

namespace Zephrun {
namespace {

bool DeviceSupportsAdverts() {
    return SupportedFeatures::IsFeatureSupported(SupportedFeatures::FeatureType::Ads);
}

} // namespace

// One sign of payment is enough: with a profile count of 1 the player is a paying one even while
// the server's flag is false.
bool KavumAdSettings::IsPayingUser() {
    return HasUserPaid() || Vendor::HasRealMoneyPurchaseBeenMadeThisSession() ||
           PlayerStats::GetStat(PlayerStats::Stat::RealMoneyPurchases_TotalProfile) > 0;
}

bool KavumAdSettings::InternalIsAdFormatEnabled(std::string_view adFormatTypeName) {
    if (adFormatTypeName == "RewardedVideo") return DeviceSupportsAdverts();
    if (adFormatTypeName == "Banner") return !IsPayingUser();
    PQOutput::LogError(Format(
        "Ad settings doesn't support the ad format type {0} yet so it can't say if it's enabled or not.",
        adFormatTypeName));
    return false;
}

bool KavumAdSettings::IsInterstitialEnabled(std::string_view interstitialTypeName) {
    // Tested before the names, so a device without adverts gets false for an unknown type too,
    // without a log entry.
    if (!DeviceSupportsAdverts()) return false;
    if (interstitialTypeName == "Standard") return !IsPayingUser();
    if (interstitialTypeName == "CrossPromotion") return false;
    PQOutput::LogError(Format(
        "Ad settings doesn't support the interstitial type {0} yet so it can't say if it's enabled or not.",
        interstitialTypeName));
    return false;
}

} // namespace Zephrun
