#pragma once

namespace Zephrun {

// Decides when an advert is shown between two pages, and which dialogs pop up over the landing page.
// PENDING: InterstitialAdsManager. Placeholder: it shows no adverts.
class InterstitialAdsManager {
public:
    // Opens at most one dialog.
    static void TryShowDialogs();
    static void RequestAd() {}
};

} // namespace Zephrun
