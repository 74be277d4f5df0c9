/*
 * Plays a short run to its end and follows the pages after it, checking that the picture changes
 * gradually. Film holds a first photograph while a page change runs, and the overridden RunFrame
 * compares every new frame with the one before and keeps the largest difference.
 */
#include "platform/window/Screen.h"
#include "tests/RunTest.h"

namespace {

using namespace Zephrun;

// How much the picture changes, from 0 to 1.
float Difference(const Pixels& one, const Pixels& other) {
    // Samples every fourth pixel both ways: 180 by 320 gives 45 * 80 = 3600 samples, the same
    // number that the divisor computes.
    float sum = 0;
    for (int y = 0; y < one.Size.y; y += 4) {
        for (int x = 0; x < one.Size.x; x += 4) {
            const Color a = one.ColorAt(x, y), b = other.ColorAt(x, y);
            sum += std::abs(a.R - b.R) + std::abs(a.G - b.G) + std::abs(a.B - b.B);
        }
    }
    return sum / 3 / static_cast<float>(one.Size.x / 4 * (one.Size.y / 4));
}

class MenuTransitions : public RunTest {
protected:
    void RunFrame() override {
        RunTest::RunFrame();
        // Without a photograph from Film there is nothing to compare, so frames outside of it are
        // not photographed.
        if (!m_last) return;
        Pixels picture = Photograph();
        m_largestChange = std::max(m_largestChange, Difference(*m_last, picture));
        m_last = std::move(picture);
    }
    // Returns the largest change from one frame to the next until the page has opened.
    float Film(const std::function<void()>& leave, MenuPageIdentifier page) {
        m_largestChange = 0;
        // Taken before leaving, so that the very first frame of the change is compared too.
        m_last = Photograph();
        leave();
        RunUntil([&] { return MenuSystem::Instance()->CurrentPageID() == page; });
        WaitForPages();
        m_last.reset();
        return m_largestChange;
    }

private:
    std::optional<Pixels> m_last;
    float m_largestChange = 0;
};

TEST_F(MenuTransitions, NoPageReplacesAnotherOrTheRunInOneFrame) {
    Screen::Set({180, 320});
    StartOn(PlainRoad);
    RunTo(110); // completes the first mission
    EXPECT_LT(Film([] { Runner().KillPlayer(); }, MenuPageIdentifier::results), 0.06f);
    RunFor(2);
    EXPECT_LT(Film([&] { Tap("continue"); }, MenuPageIdentifier::mission_prize), 0.06f);
    RunUntil([] { return IsVisible("continue"); });
    RunFor(1); // the button grows
    EXPECT_LT(Film([&] { Tap("continue"); }, MenuPageIdentifier::landing), 0.06f);
}

} // namespace
