#pragma once

#include "platform/drawing/Color.h"

#include <glm/geometric.hpp>

namespace Zephrun {

// Barycentric coordinates: a point expressed as weights of a triangle's three corners.
struct Barycentric {
    Barycentric(float aU, float aV, float aW) : u(aU), v(aV), w(aW) {}
    // Point is a vector with 2, 3 or 4 components. Collinear corners produce non-finite weights.
    template <class Point>
    Barycentric(const Point& aV1, const Point& aV2, const Point& aV3, const Point& aP) {
        const Point a = aV2 - aV3;
        const Point c = aV1 - aV3;
        const Point p = aP - aV3;
        const float aa = glm::dot(a, a);
        const float cc = glm::dot(c, c);
        const float ac = glm::dot(a, c);
        const float h = aa * cc - ac * ac;
        u = (aa * glm::dot(c, p) - ac * glm::dot(a, p)) / h;
        v = (cc * glm::dot(a, p) - ac * glm::dot(c, p)) / h;
        w = 1 - u - v;
    }
    // Alpha is ignored.
    Barycentric(const platform::Color& aV1, const platform::Color& aV2, const platform::Color& aV3,
                const platform::Color& aP)
        : Barycentric(glm::vec3(aV1.ToVector()), glm::vec3(aV2.ToVector()), glm::vec3(aV3.ToVector()),
                      glm::vec3(aP.ToVector())) {}

    // Points on an edge count as inside.
    bool IsInside() const { return IsNormalisedRange(u) && IsNormalisedRange(v) && IsNormalisedRange(w); }
    static bool IsNormalisedRange(float t) { return t > -0.0001f && t < 1.0001f; }

    // Blends three values, one for each corner.
    template <class Value>
    Value Interpolate(const Value& v1, const Value& v2, const Value& v3) const {
        return v1 * u + v2 * v + v3 * w;
    }
    platform::Color Interpolate(const platform::Color& v1, const platform::Color& v2,
                                const platform::Color& v3) const {
        const glm::vec4 mixed = Interpolate(v1.ToVector(), v2.ToVector(), v3.ToVector());
        return {mixed.r, mixed.g, mixed.b, mixed.a};
    }

    float u, v, w;
};

} // namespace Zephrun
