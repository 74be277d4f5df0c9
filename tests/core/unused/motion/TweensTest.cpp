#include "core/unused/motion/Tweens.h"

#include <gtest/gtest.h>

namespace {

using Zephrun::Tweens;

TEST(Tweening, ClampsToZeroAndOne) {
    for (int method = 0; method <= 5; ++method) {
        for (const bool steeper : {false, true}) {
            const auto sample = [&](float ratio) {
                return Tweens::Sample(static_cast<Tweens::Method>(method), ratio, steeper);
            };
            EXPECT_NEAR(sample(-1), 0, 1e-4f) << method;
            EXPECT_NEAR(sample(2), 1, 1e-4f) << method;
        }
    }
}

TEST(Tweening, MatchesReferenceValues) {
    using enum Tweens::Method;
    EXPECT_NEAR(Tweens::Sample(EaseIn, 0.5f), 0.29289f, 1e-4f);
    EXPECT_NEAR(Tweens::Sample(EaseOut, 0.5f, true), 0.91421f, 1e-4f);
    EXPECT_NEAR(Tweens::Sample(EaseInOut, 0.25f), 0.09085f, 1e-4f);
    EXPECT_NEAR(Tweens::Sample(EaseInOut, 0.25f, true), 0.01651f, 1e-4f);
    EXPECT_NEAR(Tweens::Sample(EaseInOut, 0.5f, true), 0.5f, 1e-4f);
    EXPECT_NEAR(Tweens::Sample(BounceIn, 0.5f), 0.76562f, 1e-4f);
    EXPECT_NEAR(Tweens::Sample(BounceOut, 0.5f), 0.23438f, 1e-4f);
}

} // namespace
