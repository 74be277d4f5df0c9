/*
 * Fits the background to a banner: Show takes the height in pixels from its parameters, converts
 * it to canvas units and applies it to the background's rectangle.
 */
#include "ui/pages/OverlayBanner.h"

#include "platform/interface/Canvas.h"
#include "platform/interface/Rectangle.h"

#include <cmath>

namespace Zephrun {

DESCRIBE(OverlayBanner, OverlayPage, SetBannerBackgroundHeightInPixels, SetBannerBackgroundSizeDeltaY,
         m_backgroundSizeHandler)

void OverlayBanner::Show(const Value& parameters) {
    OverlayPage::Show(parameters);
    if (const auto* banner = parameters.As<OverlayBannerParameters>())
        SetBannerBackgroundHeightInPixels(banner->BannerBackgroundHeightInPixels);
}

void OverlayBanner::SetBannerBackgroundHeightInPixels(int32_t pixels) {
    // For example, 100 pixels at 2 pixels per unit give a height of 50. By default, nearbyint
    // rounds a half to the even number, so 101 pixels also give 50.
    SetBannerBackgroundSizeDeltaY(
        static_cast<int32_t>(std::nearbyint(static_cast<float>(pixels) / Canvas::PixelsPerUnit())));
}

void OverlayBanner::SetBannerBackgroundSizeDeltaY(int32_t height) {
    if (!m_backgroundSizeHandler) return;
    // The horizontal offset is kept; only the height is replaced.
    const glm::vec2& offset = m_backgroundSizeHandler->SizeOffset();
    m_backgroundSizeHandler->SetSizeOffset({offset.x, static_cast<float>(height)});
}

} // namespace Zephrun
