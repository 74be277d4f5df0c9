#include "core/unused/geometry/RectExtensions.h"

namespace Zephrun {

void RectExtensions::Clamp(Area& rect, float minXVal, float maxXVal, float minYVal, float maxYVal) {
    const glm::vec2 low(minXVal, minYVal);
    const glm::vec2 high(maxXVal, maxYVal);
    rect = {glm::clamp(rect.Min, low, high), glm::clamp(rect.Max, low, high)};
}

glm::vec2 RectExtensions::ProjectToEdge(const Area& rect, const glm::vec2& vStart, const glm::vec2& vEnd) {
    glm::vec2 end = vEnd;
    for (int index = 0; index < 2; ++index) {
        for (const float edge : {rect.Min[index], rect.Max[index]})
            end = ProjectToEdge(edge, vStart, end, index);
    }
    return end;
}

glm::vec2 RectExtensions::ProjectToEdge(float edge, const glm::vec2& vStart, const glm::vec2& vEnd,
                                        int index) {
    const float part = (edge - vStart[index]) / (vEnd[index] - vStart[index]);
    return part > 0 && part < 1 ? glm::mix(vStart, vEnd, part) : vEnd;
}

int RectExtensions::CornersInside(const Area& a, const Area& b) {
    return a.Contains(TopLeft(b)) + a.Contains(TopRight(b)) + a.Contains(BtmLeft(b)) +
           a.Contains(BtmRight(b));
}

} // namespace Zephrun
