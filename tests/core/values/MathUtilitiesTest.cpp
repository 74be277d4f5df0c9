/*
 * Pins down the rounding, limits and edge cases of small numeric helpers, of parsing enum values
 * from text, and of random whole numbers from a range. The cases are chosen where a slightly
 * different formula would give another result.
 */
#include "core/values/MathUtilities.h"

#include "core/values/EnumUtilities.h"
#include "core/values/RangeProperty.h"
#include "shell/device/SupportedFeatures.h"
#include "tests/platform/EngineTest.h"

namespace {

using namespace Zephrun;

TEST(MathUtilities, RoundAndCompare) {
    // The comparison is strict: a difference of 0 is not below a tolerance of 0.
    EXPECT_FALSE(MathUtilities::WithinTolerance(1, 1, 0));
    EXPECT_TRUE(MathUtilities::WithinTolerance(1.05f, 1, 0.1f));
    // Halves go to the even multiple: 2.5 tens become 20 and 3.5 tens become 40.
    EXPECT_EQ(MathUtilities::RoundToMultipleOf(25, 10), 20);
    EXPECT_EQ(MathUtilities::RoundToMultipleOf(35, 10), 40);
    EXPECT_EQ(MathUtilities::RoundToMultipleOf(35, 0), 0);
    EXPECT_EQ(MathUtilities::Lerp(0, 10, 0.25f), 2);
    EXPECT_EQ(MathUtilities::Lerp(0, INT32_MAX, 2), INT32_MAX);
    // Both half turns give +180, so -180 is never the result for them.
    for (const float angle : {180, -180, 540, -540}) EXPECT_EQ(MathUtilities::ShortestAngle(angle), 180);
    EXPECT_EQ(MathUtilities::ShortestAngle(190), -170);
    EXPECT_EQ(MathUtilities::Lerp(0.0f, 10.0f, 0.25f), 2.5f);
}

TEST(MathUtilities, FitQuadraticsAndFindClosestPoints) {
    // The points (0, 1), (1, 2) and (2, 5) lie on x² + 1, hence the coefficients 1, 0, 1 and the
    // value 10 at 3.
    const glm::vec3 curve = MathUtilities::QuadraticFromPoints(0, 1, 1, 2, 2, 5);
    EXPECT_EQ(curve, glm::vec3(1, 0, 1));
    EXPECT_EQ(MathUtilities::QuadraticEvaluate(3, curve), 10);
    EXPECT_EQ(MathUtilities::QuadraticFromPoints(-1, 3, 1, 1, 0, 1), glm::vec3(1, -1, 1));
    // The result is the offset from the point to the line, not a position: from (5, 3, 0) to (5,
    // 0, 0).
    EXPECT_EQ(MathUtilities::GetClosestPointOnLine({0, 0, 0}, {1, 0, 0}, {5, 3, 0}), glm::vec3(0, -3, 0));
}

TEST(EnumUtilities, ParseNamesNumbersAndFlagLists) {
    using Feature = SupportedFeatures::FeatureType;
    // Names in a list are combined as flags. 4294967297 would become 1 if it were cut to 32 bits,
    // so it has to be rejected instead.
    const std::pair<std::string_view, int32_t> cases[] = {
        {"Ads", 10}, {" Ads", 10}, {"17", 17},         {"Target60FPS, DenseScenics", 3},
        {"ads", -1}, {"", -1},     {"4294967297", -1},
    };
    for (const auto& [text, value] : cases)
        EXPECT_EQ(EnumUtilities::SafeParse(text, Feature{-1}), Feature{value}) << text;
    EXPECT_THROW(EnumUtilities::Parse<Feature>("ads"), InvalidArgumentError);
    EXPECT_EQ(EnumUtilities::GetNames<Feature>().at(1), "Target60FPS");
    EXPECT_EQ(EnumUtilities::GetValuesAsInt<Feature>().back(), 17);
}

using Ranges = EngineTest;

TEST_F(Ranges, IncludeBothBounds) {
    // From -3 to 4 there are eight numbers, so a draw of 0.999 must land on the eighth; without
    // the upper bound it would give 3.
    Random::Queue({0, 0.999f, 0.5f});
    constexpr RangePropertyInt range{-3, 4};
    EXPECT_EQ(range.NextValue(), -3);
    EXPECT_EQ(range.NextValue(), 4);
    EXPECT_EQ((RangePropertyInt{4, 4}.NextValue()), 4);
}

} // namespace
