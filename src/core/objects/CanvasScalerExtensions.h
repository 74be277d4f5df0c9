#pragma once

#include "platform/interface/Canvas.h"

namespace Zephrun {

class CanvasScalerExtensions {
public:
    // The units of a pixel, or -1 without a canvas. Every canvas expands: its reference size always fits.
    static float GetInvertedScaleFactor(const platform::Canvas* scaler) {
        return scaler ? 1 / platform::Canvas::PixelsPerUnit() : -1;
    }
};

} // namespace Zephrun
