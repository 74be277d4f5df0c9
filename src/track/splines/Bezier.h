#pragma once

#include "core/Platform.h"

#include <array>

namespace Zephrun {

// Functions on one cubic Bezier curve. The parameter runs from 0 to 1 and is never clamped.
class Bezier {
public:
    struct BezierControls {
        glm::vec3 controlPt0{0}; // start
        glm::vec3 controlPt1{0}; // the start's handle
        glm::vec3 controlPt2{0}; // the end's handle
        glm::vec3 controlPt3{0}; // end
    };

    static glm::vec3 PointAlongBezier(float t, const BezierControls& controls);
    // The tangent is a unit vector, or zero if the derivative is. Returns a third of the derivative's length.
    static float PointAndTangentAlongBezier(glm::vec3& point, glm::vec3& tangent, float t,
                                            const BezierControls& controls);
    static glm::vec3 TangentAlongBezier(float t, const BezierControls& controls);
    static glm::vec3 DerivativeAlongBezier(float t, const BezierControls& controls);
    static glm::vec3 SecondDerivativeAlongBezier(float t, const BezierControls& controls);

    // The parameter of the curve point nearest to `point`, to within `epsilon`. Each pass compares three
    // samples, so on a strongly bent curve the result can be a local minimum.
    static float FindNearestPointOnSpline(const glm::vec3& point, const BezierControls& controls,
                                          float epsilon = 0.001f);

    static float CalculateLength(const BezierControls& controls) {
        return CalculateSegmentLengthRecursive(0, 1, controls);
    }
    static float CalculateSegmentLengthRecursive(float start, float end, const BezierControls& controls);
    static float CalculateLengthBruteForce(const BezierControls& controls, int iterations);

    static void SplitSpline(BezierControls& first, BezierControls& second, const BezierControls& controls,
                            float ratio);
    // Approximates two consecutive curves by one that passes through their outer ends and their joint.
    static BezierControls CombineSplines(const BezierControls& first, const BezierControls& second);

    // Searches from `start` for the parameter of an extremum in x or z. Returns 0 if it finds none.
    static float NewtonRaphsonIterationX(float start, const BezierControls& controls);
    static float NewtonRaphsonIterationZ(float start, const BezierControls& controls);
    // Exact along x and z. Along y it only covers the curve's ends and its extrema in x and z.
    static void CalculateBoundsAxisAligned(glm::vec3& min, glm::vec3& max, int steps,
                                           const BezierControls& controls);
    // The corners of a bounding box aligned with the curve's chord: the bottom four, then the top four, each
    // set starting at the near left.
    static void CalculateBounds(std::array<glm::vec3, 8>& box, int steps, const BezierControls& controls);
};

} // namespace Zephrun
