#pragma once

#include "ui/pages/OverlayPage.h"

namespace platform {
class Rectangle;
}

namespace Zephrun {

struct OverlayBannerParameters {
    int32_t BannerBackgroundHeightInPixels = 0;
};

// The background of a banner that the device draws. It is resized to the banner's height.
class OverlayBanner : public OverlayPage {
    REFLECTED
public:
    // Takes OverlayBannerParameters. Without them the height is unchanged.
    void Show(const Value& parameters) override;

    void SetBannerBackgroundHeightInPixels(int32_t pixels);
    // `height` is in canvas units.
    void SetBannerBackgroundSizeDeltaY(int32_t height);

private:
    Ref<Rectangle> m_backgroundSizeHandler;
};

} // namespace Zephrun
