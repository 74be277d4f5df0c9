/*
 * Drives the device panels with simulated fingers and checks when they answer and when they hold
 * the engine. Ask hands over a question whose callback writes to m_answers; Swipe plays a gesture
 * and calls Attend, and the tests compare the collected text. Ask itself neither suspends the
 * engine nor answers: both wait for Attend.
 */
#include "platform/window/Panels.h"

#include "platform/drawing/Renderer.h"
#include "platform/input/Input.h"
#include "platform/interface/Rectangle.h"
#include "platform/window/Offscreen.h"
#include "platform/window/PanelPainter.h"
#include "platform/window/Screen.h"
#include "tests/platform/EngineTest.h"

namespace {

using namespace platform;

class DevicePanels : public EngineTest {
protected:
    void Ask(std::optional<bool> answer = {}) {
        const auto note = [this](bool yes) {
            // The engine has to be running again when an answer arrives, even if another question
            // is still waiting.
            EXPECT_FALSE(m_engine.IsSuspended());
            m_answers += yes ? "yes " : "no ";
        };
        m_panels.Ask({"标题", "问题", "确定", "取消", note, answer});
    }
    void Swipe(const glm::vec2& from, const glm::vec2& to) {
        m_panels.Fingers().Press(0, from);
        m_panels.Fingers().Move(0, to);
        m_panels.Fingers().Lift(0);
        // Press, move and lift are separate phases, so the gesture gets several calls to reach its
        // end.
        for (int i = 0; i < 3; ++i) m_panels.Attend();
    }

    Panels& m_panels = Panels::Get();
    const glm::vec2 m_yes = Panels::Button(true).Centre();
    const glm::vec2 m_no = Panels::Button(false).Centre();
    std::string m_answers;
};

TEST_F(DevicePanels, HoldTheApplicationUntilAButtonIsTapped) {
    Input::Device().Press(0, m_yes);
    Ask();
    Ask();
    EXPECT_FALSE(m_engine.IsSuspended()) << "the frame runs to its end";
    // A tap outside, a slide from No to Yes and a slide from outside to Yes. None of them answers,
    // as the finger has to go down and come up on the same button.
    Swipe({1, 1}, {1, 1});
    Swipe(m_no, m_yes);
    Swipe({1, 1}, m_yes);
    EXPECT_EQ(m_answers, "");
    EXPECT_TRUE(m_engine.IsSuspended());
    // The finger that was down before the question is taken away from the application.
    EXPECT_EQ(Input::Device().Current()[0].State, Touch::Phase::Cancelled);

    Swipe(m_yes, m_yes);
    EXPECT_EQ(m_answers, "yes ") << "one tap is one answer";
    Swipe(m_no, m_no);
    EXPECT_EQ(m_answers, "yes no ");
    EXPECT_FALSE(m_panels.Current());
}

TEST_F(DevicePanels, TakeTheBackKeyOrAGivenAnswer) {
    Ask();
    m_panels.Attend(true);
    // Even a given answer waits for the next Attend, so m_answers still holds just "no " below.
    Ask(true);
    EXPECT_EQ(m_answers, "no ");
    m_panels.Attend();
    EXPECT_EQ(m_answers, "no yes ");
}

TEST_F(DevicePanels, StandCompleteInTheirFirstPicture) {
    const Offscreen screen({360, 640});
    Screen::Set(screen.Size());
    Renderer renderer;
    Ask();
    renderer.BeginFrame(screen.Size());
    // Attend has not run since Ask, so the picture may not depend on it.
    PanelPainter().Draw(m_panels, renderer);
    const Pixels picture = renderer.ReadScreen();

    const auto share = [&](const Area& area, uint32_t rgb) {
        int count = 0;
        for (int y = int(area.Low.y); y < int(area.High.y); ++y) {
            for (int x = int(area.Low.x); x < int(area.High.x); ++x)
                count += picture.At(x, y) == Colour::Rgb(rgb).ToBytes();
        }
        return float(count) / (area.Size().x * area.Size().y);
    };
    EXPECT_GT(share(Panels::Card(), 0xFFFFFF), 0.6f);
    EXPECT_GT(share(Panels::Button(true), 0x2F6FD6), 0.7f);
    EXPECT_LT(share(Panels::Button(true), 0x2F6FD6), 0.93f) << "its label covers some";
}

} // namespace
