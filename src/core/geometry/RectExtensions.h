#pragma once

#include "core/Platform.h"
#include "platform/interface/Rectangle.h"

#include <glm/common.hpp>

namespace Zephrun {

class RectExtensions {
public:
    // Here the top is the smaller y.
    static glm::vec2 TopLeft(const Area& rect) { return rect.Low; }
    static glm::vec2 TopRight(const Area& rect) { return {rect.High.x, rect.Low.y}; }
    static glm::vec2 BtmLeft(const Area& rect) { return {rect.Low.x, rect.High.y}; }
    static glm::vec2 BtmRight(const Area& rect) { return rect.High; }

    // Each edge moves alone.
    static void Clamp(Area& rect, float minXVal, float maxXVal, float minYVal, float maxYVal);
    static glm::vec2 ClampToEdge(const Area& rect, const glm::vec2& v) {
        return glm::clamp(v, rect.Low, rect.High);
    }

    // The far edges of `a` are outside, so that no area contains itself.
    static bool Contains(const Area& a, const Area& b) { return CornersInside(a, b) == 4; }
    static bool ContainsPartial(const Area& a, const Area& b) { return CornersInside(a, b) > 0; }

    // Where a way that begins inside leaves the area, or its end.
    static glm::vec2 ProjectToEdge(const Area& rect, const glm::vec2& vStart, const glm::vec2& vEnd);
    // Where it crosses a line through `edge` on axis `index`, or its end.
    static glm::vec2 ProjectToEdge(float edge, const glm::vec2& vStart, const glm::vec2& vEnd, int index);

private:
    static int CornersInside(const Area& a, const Area& b);
};

} // namespace Zephrun
