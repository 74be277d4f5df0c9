#include "core/motion/EaseUtilities.h"

#include <gtest/gtest.h>

namespace {

using namespace Zephrun;
using Type = EaseUtilities::EaseType;

TEST(EaseUtilities, GoFromZeroToOne) {
    for (int32_t type = 0; type <= static_cast<int32_t>(Type::NONE); ++type) {
        EXPECT_NEAR(EaseUtilities::Ease(Type{type}, 0), 0, 1e-6f) << type;
        EXPECT_NEAR(EaseUtilities::Ease(Type{type}, 1), 1, 1e-6f) << type;
    }
    EXPECT_EQ(EaseUtilities::Ease(Type{99}, 0.3f), 0.3f);
}

TEST(EaseUtilities, MatchReferenceValues) {
    struct Case {
        float (*Curve)(float);
        float Time, Value;
    };
    using E = EaseUtilities;
    const Case cases[] = {
        {E::InQuad, 2, 4},
        {E::OutQuad, 0.25f, 0.4375f},
        {E::InOutQuad, 0.75f, 0.875f},
        {E::OutCubic, 0.5f, 0.875f},
        {E::InOutCubic, 0.25f, 0.0625f},
        {E::InQuartic, 0.5f, 0.0625f},
        {E::OutQuintic, 0.5f, 0.96875f},
        {E::InSinusoidal, 0.5f, 0.2928932f},
        {E::InOutSinusoidal, 0.25f, 0.1464466f},
        {E::OutSinusoidal, -0.5f, 0},
        {E::InElastic, 1.5f, 1},
        {E::InElastic, 0.5f, -0.015625f},
        {E::OutElastic, 0.1f, 1.25f},
        {E::InOutElastic, 0.3f, 0.0239390f},
        {E::OutBounce, 0.5f, 0.765625f},
        {E::InBounce, 0.5f, 0.234375f},
        {E::InOutBounce, 0.75f, 0.8828125f},
        {E::OutSmallBounce, 0.8f, 0.96f},
        {E::OutSmallBounce, 0.3f, 0.25f},
        {E::InBack, 0.42f, -0.1000f},
        {E::OutBack, 0.58f, 1.1000f},
        {E::InOutBack, 0.25f, -0.0996818f},
        {E::InExponential, 0.5f, 0.03125f},
        {E::InOutExponential, 0.75f, 0.984375f},
        {E::OutQuadIntergral, 1, 0.6666667f},
        {E::InOutQuadIntergral, 0.4999f, 0.0833f},
        {E::InOutQuadIntergral, 0.5f, -0.0833333f},
        {E::InOutQuadIntergral, 1, 0.3333333f},
    };
    for (const Case& one : cases)
        EXPECT_NEAR(one.Curve(one.Time), one.Value, 1e-4f) << "case " << &one - cases;
}

} // namespace
