#pragma once

#include "ui/pages/OverlayPage.h"

namespace platform {
class Rectangle;
}

namespace Zephrun {

struct OverlayBannerParameters {
    int32_t BannerBackgroundHeightInPixels = 0;
};

// Stands behind a banner that the device draws, and takes its height.
class OverlayBanner : public OverlayPage {
    REFLECTED
public:
    // With OverlayBannerParameters; without them the height stays.
    void Show(const Value& parameters) override;

    void SetBannerBackgroundHeightInPixels(int32_t pixels);
    // In units of the canvas.
    void SetBannerBackgroundSizeDeltaY(int32_t height);

private:
    Ref<Rectangle> m_backgroundSizeHandler;
};

} // namespace Zephrun
