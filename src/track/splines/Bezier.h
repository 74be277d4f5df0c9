#pragma once

#include "core/Platform.h"

#include <array>

namespace Zephrun {

// One cubic curve. Its parameter runs from 0 to 1 but is never clamped.
class Bezier {
public:
    struct BezierControls {
        glm::vec3 controlPt0{0}; // start
        glm::vec3 controlPt1{0}; // its handle
        glm::vec3 controlPt2{0}; // the end's handle
        glm::vec3 controlPt3{0}; // end
    };

    static glm::vec3 PointAlongBezier(float t, const BezierControls& controls);
    // The tangent has length one, or zero where the curve stands still. Returns a third of the speed at t.
    static float PointAndTangentAlongBezier(glm::vec3& point, glm::vec3& tangent, float t,
                                            const BezierControls& controls);
    static glm::vec3 TangentAlongBezier(float t, const BezierControls& controls);
    static glm::vec3 DerivativeAlongBezier(float t, const BezierControls& controls);
    static glm::vec3 SecondDerivativeAlongBezier(float t, const BezierControls& controls);

    // The parameter of the point nearest to another one, to within epsilon. Looks at three samples a pass, so
    // a strongly bent curve can give a local nearest point.
    static float FindNearestPointOnSpline(const glm::vec3& point, const BezierControls& controls,
                                          float epsilon = 0.001f);

    static float CalculateLength(const BezierControls& controls) {
        return CalculateSegmentLengthRecursive(0, 1, controls);
    }
    static float CalculateSegmentLengthRecursive(float start, float end, const BezierControls& controls);
    static float CalculateLengthBruteForce(const BezierControls& controls, int iterations);

    static void SplitSpline(BezierControls& first, BezierControls& second, const BezierControls& controls,
                            float ratio);
    // One curve in place of two that follow each other, through their ends and the point where they meet.
    static BezierControls CombineSplines(const BezierControls& first, const BezierControls& second);

    // A parameter near the start where the curve turns back along x or z; 0 when none is found.
    static float NewtonRaphsonIterationX(float start, const BezierControls& controls);
    static float NewtonRaphsonIterationZ(float start, const BezierControls& controls);
    // Exact along x and z; along y only as far as the curve's ends and its turns along x and z reach.
    static void CalculateBoundsAxisAligned(glm::vec3& min, glm::vec3& max, int steps,
                                           const BezierControls& controls);
    // The corners of a box along the curve's chord: four below, four above, each round from the near left.
    static void CalculateBounds(std::array<glm::vec3, 8>& box, int steps, const BezierControls& controls);
};

} // namespace Zephrun
