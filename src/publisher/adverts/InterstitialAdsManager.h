#pragma once

namespace Zephrun {

// Will decide when an advert comes between two pages, and what pops up over the landing page. So far nothing
// does.
class InterstitialAdsManager {
public:
    static void TryShowDialogs() {}
};

} // namespace Zephrun
