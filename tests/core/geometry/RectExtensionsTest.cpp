#include "core/unused/geometry/RectExtensions.h"

#include "core/geometry/QuaternionExtensions.h"
#include "core/unused/geometry/Barycentric.h"
#include "core/unused/geometry/Vector3Extensions.h"

#include <gtest/gtest.h>

#include <glm/ext/matrix_transform.hpp>

namespace {

using namespace Zephrun;

TEST(Barycentric, ComputesWeightsAndInterpolates) {
    const glm::vec2 corners[] = {{0, 0}, {1, 0}, {0, 1}};
    const auto at = [&](float x, float y) {
        return Barycentric(corners[0], corners[1], corners[2], glm::vec2(x, y));
    };
    const Barycentric inside = at(0.25f, 0.25f);
    EXPECT_EQ(glm::vec3(inside.u, inside.v, inside.w), glm::vec3(0.5f, 0.25f, 0.25f));
    EXPECT_EQ(inside.Interpolate(10.0f, 20.0f, 40.0f), 20);
    EXPECT_TRUE(at(1.00005f, 0).IsInside());
    EXPECT_FALSE(at(1.001f, 0).IsInside());

    const Color red{1, 0, 0, 1}, green{0, 1, 0, 0}, blue{0, 0, 1, 0};
    const Barycentric mixed(red, green, blue, Color{0.5f, 0.5f, 0, 1});
    EXPECT_EQ(mixed.Interpolate(red, green, blue), (Color{0.5f, 0.5f, 0, 0.5f}));
}

TEST(RectExtensions, TestContainmentAndClipToEdges) {
    const Area area{{0, 0}, {10, 10}};
    EXPECT_FALSE(RectExtensions::Contains(area, area));
    EXPECT_TRUE(RectExtensions::ContainsPartial(area, area));
    EXPECT_TRUE(RectExtensions::Contains(area, {{1, 1}, {9, 9}}));
    EXPECT_FALSE(RectExtensions::ContainsPartial(area, {{11, 1}, {12, 2}}));
    EXPECT_EQ(RectExtensions::ClampToEdge(area, {-5, 50}), glm::vec2(0, 10));
    EXPECT_EQ(RectExtensions::ProjectToEdge(area, {5, 5}, {15, 5}), glm::vec2(10, 5));
    EXPECT_EQ(RectExtensions::ProjectToEdge(area, {5, 5}, {-5, 15}), glm::vec2(0, 10));
    EXPECT_EQ(RectExtensions::ProjectToEdge(area, {5, 5}, {8, 8}), glm::vec2(8, 8));
    Area clamped{{-4, 2}, {5, 30}};
    RectExtensions::Clamp(clamped, 0, 10, 0, 10);
    EXPECT_EQ(clamped, (Area{{0, 2}, {5, 10}}));
}

TEST(Vector3Extensions, ComputeStepsAnglesProjectionsAndScale) {
    using V = Corvane::Vector3Extensions;
    EXPECT_EQ(V::MoveTowards({0, 0, 0}, {10, -10, 1}, {3, 3, 3}), glm::vec3(3, -3, 1));
    EXPECT_EQ(V::MoveTowards({1e8f, 0, 0}, {0.1f, 0, 0}, {2e8f, 0, 0}).x, 0.1f) << "stops at the target";
    EXPECT_FLOAT_EQ(V::SignedVectorAngle({1, 0, 0}, {0, 0, 1}, {0, 1, 0}), -90);
    EXPECT_FLOAT_EQ(V::SignedVectorAngle({1, 0, 0}, {0, 0, -1}, {0, 1, 0}), 90);
    for (const float length : {0, 10}) {
        glm::vec3 point(5, 3, 0);
        EXPECT_TRUE(V::ProjectPointOnLine({0, 0, 0}, {10, 0, 0}, point, length));
        EXPECT_EQ(point, glm::vec3(5, 0, 0));
        for (const float x : {-1, 11}) {
            point.x = x;
            EXPECT_FALSE(V::ProjectPointOnLine({0, 0, 0}, {10, 0, 0}, point, length));
        }
    }

    const glm::mat4 mirror = glm::scale(glm::mat4(1), glm::vec3(-2, 1, 3));
    EXPECT_EQ(V::ExtractScale(mirror), glm::vec3(2, 1, 3));
    EXPECT_EQ(V::ExtractScaleNegativeX(mirror), glm::vec3(-2, 1, 3));
}

TEST(QuaternionExtensions, ComputeSignedAngles) {
    const glm::quat ahead = platform::FromEuler({0, 10, 0});
    const glm::quat right = platform::FromEuler({0, 50, 0});
    EXPECT_NEAR(QuaternionExtensions::SignedAngle(ahead, right, {0, 1, 0}), 40, 1e-3f);
    EXPECT_NEAR(QuaternionExtensions::SignedAngle(right, ahead, {0, 1, 0}), -40, 1e-3f);
}

TEST(VectorText, FormatsAndParsesVectors) {
    EXPECT_EQ(Corvane::Vector3Extensions::ToDebugString({1.4f, 2.6f, 3}, 0), "(1, 3, 3)");
    EXPECT_EQ(QuaternionExtensions::ToDebugString({1, 0.25f, 0, 0}, 2), "(0.25, 0.00, 0.00, 1.00)");
    EXPECT_EQ(Corvane::Vector3Extensions::TryParse("(1, 2.5,-3)"), glm::vec3(1, 2.5f, -3));
    EXPECT_EQ(QuaternionExtensions::TryParse("(0, 0, 0, 1)"), glm::quat(1, 0, 0, 0));
    for (const std::string_view text :
         {"", "()", "1, 2, 3", "(1, 2)", "(1, a, 3)", "(1)2, 3, 4)", "(1, 2, 3, 4)"})
        EXPECT_EQ(Corvane::Vector3Extensions::TryParse(text), std::nullopt) << text;
}

} // namespace
