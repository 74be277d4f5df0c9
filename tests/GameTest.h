#pragma once

#include "tests/GameDriver.h"
#include "ui/pages/PageIdentifiers.h"

#include <gtest/gtest.h>

// The fixture for tests that play the whole game; GameDriver lists what they can do. Any error line in the
// log fails the test, unless the test takes it with TakeErrors().
//
//     TEST_F(GameTest, TheSplashLeadsToTheLandingPage) {
//         Start();
//         Tap("start");
//         WaitForPages();
//         EXPECT_EQ(MenuSystem::Instance()->CurrentPageID(), MenuPageIdentifier::landing);
//         Photograph("build/landing.png");
//     }
class GameTest : public testing::Test, protected GameDriver {
protected:
    explicit GameTest(std::uint64_t seed = 1) : GameDriver(seed) {}
    ~GameTest() override;

    // Lets the pages warm up for `seconds`, then counts the allocations in as many seconds again. The frames
    // include building the interface's draw list.
    int CountAllocations(double seconds);
};
