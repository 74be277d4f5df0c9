#pragma once

#include "core/Platform.h"
#include "platform/interface/Rectangle.h"

#include <glm/common.hpp>

namespace Zephrun {

// Corners, clamping, containment and clipping for axis-aligned rectangles.
class RectExtensions {
public:
    // In these functions the top edge has the smaller y.
    static glm::vec2 TopLeft(const Area& rect) { return rect.Min; }
    static glm::vec2 TopRight(const Area& rect) { return {rect.Max.x, rect.Min.y}; }
    static glm::vec2 BtmLeft(const Area& rect) { return {rect.Min.x, rect.Max.y}; }
    static glm::vec2 BtmRight(const Area& rect) { return rect.Max; }

    // Clamps each edge independently, so the size may change.
    static void Clamp(Area& rect, float minXVal, float maxXVal, float minYVal, float maxYVal);
    static glm::vec2 ClampToEdge(const Area& rect, const glm::vec2& v) {
        return glm::clamp(v, rect.Min, rect.Max);
    }

    // The upper bounds of `a` are exclusive, so a rectangle does not contain itself.
    static bool Contains(const Area& a, const Area& b) { return CornersInside(a, b) == 4; }
    static bool ContainsPartial(const Area& a, const Area& b) { return CornersInside(a, b) > 0; }

    // Returns the point where a segment that starts inside leaves the rectangle, or `vEnd` if
    // it stays inside.
    static glm::vec2 ProjectToEdge(const Area& rect, const glm::vec2& vStart, const glm::vec2& vEnd);
    // Returns the point where the segment crosses the coordinate `edge` on axis `index`, or `vEnd` if
    // it does not.
    static glm::vec2 ProjectToEdge(float edge, const glm::vec2& vStart, const glm::vec2& vEnd, int index);

private:
    static int CornersInside(const Area& a, const Area& b);
};

} // namespace Zephrun
