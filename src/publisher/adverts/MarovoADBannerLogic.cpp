/*
 * Keeps a banner on the screen by adding two routines to the fetch cycle of the base class:
 * WaitToShow tries until a fetched banner can be shown, and Refresh later hides it and fetches the
 * next. The SDK's reports arrive through the overridden Ad methods and go on to the game's
 * callbacks. BannerEnable holds the game's wish, while IsBannerShowing and ADShow follow what was
 * shown or asked for.
 */
#include "publisher/adverts/MarovoADBannerLogic.h"

#include "publisher/bridge/ZNSDK.h"

namespace Zephrun {

DESCRIBE(MarovoADBannerLogic, MarovoADLogic)

namespace {

constexpr float secondsBetweenAttempts = 30;
// Some networks report no real height.
constexpr int32_t smallestHeight = 10;
constexpr int32_t assumedHeight = 100;

} // namespace

void MarovoADBannerLogic::SetBannerSize(bool isEnabled, int32_t width, int32_t height) {
    BannerSizeEnable = isEnabled;
    Width = width;
    Height = height;
}

int32_t MarovoADBannerLogic::AddAdBannerSizeCallBack(SizeAction action) {
    OnAdBannerSizeCallBack.emplace_back(m_nextListener, std::move(action));
    return m_nextListener++;
}

void MarovoADBannerLogic::RemoveAdBannerSizeCallBack(int32_t listener) {
    std::erase_if(OnAdBannerSizeCallBack, [&](const auto& entry) { return entry.first == listener; });
}

void MarovoADBannerLogic::Notify(bool isShown, int32_t width, int32_t height) const {
    // Runs over a copy, because an action may add or remove listeners, which would invalidate the
    // iteration over the member.
    for (const auto& [listener, action] : std::vector(OnAdBannerSizeCallBack)) action(width, height);
    if (OnAdBannerCallBack) OnAdBannerCallBack(isShown, CurrentPosition()->AdPositionId);
}

// --- Showing and hiding ---

void MarovoADBannerLogic::SetAdEnable(bool isEnabled) {
    // Without a position CurrentPosition() is null, and isShowAd would dereference it.
    if (!HaveADPos) return;
    BannerEnable = isEnabled;
    if (!isEnabled) {
        if (IsBannerShowing) isShowAd(false);
    } else if (BannerCanShow()) {
        // A hidden banner leaves m_state at adShowSuccess, so it reappears here without a new
        // fetch.
        isShowAd(true);
    } else if (!IsBannerShowing) {
        StartWaitToShow();
    }
}

void MarovoADBannerLogic::isShowAd(bool isShown) {
    ZNSDK::Instance().isShowBannerAd(isShown, CurrentPosition()->AdPositionId);
    IsBannerShowing = isShown;
    ADShow = isShown;
    Notify(isShown, isShown ? BannerWidth : 0, isShown ? BannerHeight : 0);
}

void MarovoADBannerLogic::StartWaitToShow() {
    if (!m_waitToShow.IsRunning()) m_waitToShow = StartRoutine(WaitToShow());
}

// The first attempt comes at once, the next ones after 30 and 60 seconds and so on. BannerEnable
// is read after each wait, so a banner that was switched off meanwhile ends the loop at the next
// attempt.
Routine MarovoADBannerLogic::WaitToShow() {
    bool isShown = ShowAd();
    while (!isShown) {
        co_await Seconds(secondsBetweenAttempts);
        if (!BannerEnable) break;
        isShown = ShowAd();
    }
    IsBannerShowing = isShown;
}

// A second refresh would soon hide the banner that the first one has fetched.
void MarovoADBannerLogic::StartRefresh() {
    m_refresh.Stop();
    m_refresh = StartRoutine(Refresh());
}

Routine MarovoADBannerLogic::Refresh() {
    co_await Seconds(WaitTime);
    // This also clears ADShow. Otherwise ShowAd() would return true for the next banner without
    // asking the SDK for it.
    if (IsBannerShowing) isShowAd(false);
    // Sets the request times to 0, so that a position may be asked again once the real time has
    // reached its interval: at 300 seconds with an interval of 60, 300 - 0 is enough.
    ResetFetchTime();
    FetchAd();
}

// --- The SDK ---

void MarovoADBannerLogic::FethchAd(const MarovoADPosition& position) {
    if (BannerSizeEnable)
        ZNSDK::Instance().fetchBannerAd(position.AdPositionId, position.ChannelAd, Width, Height);
    else
        ZNSDK::Instance().fetchBannerAd(position.AdPositionId, position.ChannelAd);
}

void MarovoADBannerLogic::ShowAd(const MarovoADPosition& position) {
    ZNSDK::Instance().showBannerAd(static_cast<int32_t>(ZNBannerLocation), position.AdPositionId);
}

void MarovoADBannerLogic::AdFetchSuccess(float interval) {
    // Must come first, since ShowAd() needs the state adFetchSuccess that is set here.
    MarovoADLogic::AdFetchSuccess(interval);
    if (AutoRefresh && BannerEnable) StartWaitToShow();
}

void MarovoADBannerLogic::AdShowSuccess(int32_t width, int32_t height) {
    MarovoADLogic::AdShowSuccess(width, height);
    BannerWidth = width;
    // A reported height of 10 becomes 100, while 11 stays 11.
    BannerHeight = height > smallestHeight ? height : assumedHeight;
    Notify(true, BannerWidth, BannerHeight);
    if (AutoRefresh) StartRefresh();
}

// Unlike the other adverts, a closed banner was not watched to any end.
void MarovoADBannerLogic::AdClose() {
    IsBannerShowing = false;
    ADShow = false; // or the next banner would count as shown
    // Runs even without AutoRefresh, and restarts the wait, so the interval counts from the
    // closing.
    StartRefresh();
    if (OnAdBannerCallBack) OnAdBannerCallBack(false, CurrentPosition()->AdPositionId);
}

} // namespace Zephrun
