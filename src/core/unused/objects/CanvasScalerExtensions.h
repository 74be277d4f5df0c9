#pragma once

#include "core/log/PQOutput.h"
#include "platform/interface/Canvas.h"
#include "platform/window/Screen.h"

#include <algorithm>
#include <cmath>

namespace Zephrun {

// How a canvas fits its reference resolution to the screen. The default is what every canvas of the game
// does.
struct CanvasScaler {
    enum class ScreenMatchMode { MatchWidthOrHeight, Expand, Shrink };

    glm::vec2 ReferenceResolution = platform::Canvas::ReferenceSize;
    ScreenMatchMode MatchMode = ScreenMatchMode::Expand;
    float MatchWeight = 0; // for MatchWidthOrHeight: from 0, the width alone, to 1, the height alone
};

// Converts from screen pixels to canvas units.
class CanvasScalerExtensions {
public:
    // Returns canvas units per pixel, or -1 if the scaler is null, has no size or an unknown mode.
    static float GetInvertedScaleFactor(const CanvasScaler* scaler) {
        if (!scaler || scaler->ReferenceResolution.x <= 0 || scaler->ReferenceResolution.y <= 0) return -1;
        const glm::vec2 ratio = scaler->ReferenceResolution / glm::vec2(platform::Screen::Size());
        switch (scaler->MatchMode) {
        case CanvasScaler::ScreenMatchMode::MatchWidthOrHeight:
            return std::log2(std::lerp(std::exp2(ratio.x), std::exp2(ratio.y),
                                       std::clamp(scaler->MatchWeight, 0.0f, 1.0f)));
        case CanvasScaler::ScreenMatchMode::Expand:
            return std::max(ratio.x, ratio.y);
        case CanvasScaler::ScreenMatchMode::Shrink:
            return std::min(ratio.x, ratio.y);
        }
        PQOutput::LogError(platform::Format("Screen match mode {0} is not supported yet.",
                                            static_cast<int>(scaler->MatchMode)));
        return -1;
    }
};

} // namespace Zephrun
