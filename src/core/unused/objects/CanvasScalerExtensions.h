#pragma once

#include "platform/interface/Canvas.h"

namespace Zephrun {

// Converts from screen pixels to canvas units.
class CanvasScalerExtensions {
public:
    // Returns canvas units per pixel, or -1 if the canvas is null. Every canvas scales so that its reference
    // size fits on the screen.
    static float GetInvertedScaleFactor(const platform::Canvas* scaler) {
        return scaler ? 1 / platform::Canvas::PixelsPerUnit() : -1;
    }
};

} // namespace Zephrun
