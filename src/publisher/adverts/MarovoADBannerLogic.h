#pragma once

#include "publisher/adverts/MarovoADLogic.h"

namespace Zephrun {

// Where a banner lies on the screen.
enum class ZNBannerLocationEnum : int32_t {
    Normal = 0,
    LeftUP = 1,
    MiddleUP = 2,
    RightUP = 3,
    LeftMiddle = 4,
    CenterMiddle = 5,
    RightMiddle = 6,
    LeftDown = 7,
    MiddleDown = 8,
    RightDown = 9
};

// The banners, which stay on the screen beside the game. No page of this game switches them on.
class MarovoADBannerLogic : public MarovoMoveBehaviourSingleton<MarovoADBannerLogic, MarovoADLogic> {
    REFLECTED
public:
    using ShownAction = std::function<void(bool isShown, const std::string& positionId)>;
    using SizeAction = std::function<void(int32_t width, int32_t height)>;

    // Shows the banner as soon as there is one, or hides it.
    void SetAdEnable(bool isEnabled);
    // The size that is asked for. Without one, the SDK decides.
    void SetBannerSize(bool isEnabled, int32_t width, int32_t height);
    void SetBannerLocation(ZNBannerLocationEnum location) { ZNBannerLocation = location; }
    // Replaces a banner after its position's interval.
    void SetAutoRefresh(bool isOn) { AutoRefresh = isOn; }
    void SetAdBannerEnableCallBack(ShownAction action) { OnAdBannerCallBack = std::move(action); }
    // Returns a number for RemoveAdBannerSizeCallBack.
    int32_t AddAdBannerSizeCallBack(SizeAction action);
    void RemoveAdBannerSizeCallBack(int32_t listener);
    bool BannerCanShow() const { return HaveADPos && m_state == ZNADStateEnum::adShowSuccess; }

    bool ShowAd() override { return ADShow || MarovoADLogic::ShowAd(); }

protected:
    float FetchTimeOut() const override { return 10; }
    float FetchAgainTime() const override { return 10; }
    void FethchAd(const MarovoADPosition& position) override;
    void ShowAd(const MarovoADPosition& position) override;
    void AdFetchSuccess(float interval) override;
    void AdShowSuccess(int32_t width, int32_t height) override;
    void AdClose() override;

private:
    void isShowAd(bool isShown);
    void Notify(bool isShown, int32_t width, int32_t height) const;
    void StartWaitToShow();
    Routine WaitToShow();
    void StartRefresh();
    Routine Refresh();

    ZNBannerLocationEnum ZNBannerLocation = ZNBannerLocationEnum::MiddleUP;
    bool IsBannerShowing = false;
    bool BannerEnable = false; // the game wants a banner
    bool AutoRefresh = false;
    bool BannerSizeEnable = false;
    int32_t Width = 0;
    int32_t Height = 0;
    // The size on the screen, in pixels.
    int32_t BannerWidth = 0;
    int32_t BannerHeight = 0;
    ShownAction OnAdBannerCallBack;
    std::vector<std::pair<int32_t, SizeAction>> OnAdBannerSizeCallBack;
    int32_t m_nextListener = 1;
    RoutineHandle m_waitToShow;
    RoutineHandle m_refresh;
};

} // namespace Zephrun
