/*
 * Follows system dialogs from question to answer with simulated touches and passing time. Ask
 * queues a dialog, Show lets Update take it up, and Swipe lets some frames pass before its
 * gesture, because a dialog that has just opened ignores taps. SwipeAtOnce leaves out that wait.
 * The answers gather in m_answers in the order in which they arrive, so each comparison covers the
 * whole test so far.
 */
#include "platform/window/SystemDialogs.h"

#include "platform/drawing/Renderer.h"
#include "platform/input/Input.h"
#include "platform/interface/Rectangle.h"
#include "platform/window/Offscreen.h"
#include "platform/window/Screen.h"
#include "platform/window/SystemDialogPainter.h"
#include "tests/platform/EngineTest.h"

namespace {

using namespace platform;

class SystemDialogsTest : public EngineTest {
protected:
    void Ask(std::optional<bool> answer = {}) {
        const auto note = [this](bool yes) {
            // By the time of the answer the engine has to be running again, also when a second
            // dialog is queued.
            EXPECT_FALSE(m_engine.IsSuspended());
            m_answers += yes ? "yes " : "no ";
        };
        m_dialogs.Ask({"标题", "问题", "确定", "取消", note, answer});
    }
    void Show() {
        for (int i = 0; i < 2; ++i) m_dialogs.Update();
    }
    // The player has seen the dialog before.
    void Swipe(const glm::vec2& from, const glm::vec2& to) {
        Show();
        // Show comes first so that the time of these frames counts for a dialog that is already
        // up.
        RunFrames(30);
        SwipeAtOnce(from, to);
    }
    void SwipeAtOnce(const glm::vec2& from, const glm::vec2& to) {
        m_dialogs.TouchInput().Press(0, from);
        m_dialogs.TouchInput().Move(0, to);
        m_dialogs.TouchInput().Lift(0);
        for (int i = 0; i < 3; ++i) m_dialogs.Update();
    }

    SystemDialogs& m_dialogs = SystemDialogs::Get();
    const glm::vec2 m_yes = SystemDialogs::Button(true).Center();
    const glm::vec2 m_no = SystemDialogs::Button(false).Center();
    std::string m_answers;
};

TEST_F(SystemDialogsTest, SuspendTheApplicationUntilAButtonIsTapped) {
    // This finger belongs to the application's input and lies where Yes will be. It must not
    // answer the dialog, and it ends as Cancelled once the dialog takes over.
    Input::Device().Press(0, m_yes);
    Ask();
    Ask();
    EXPECT_FALSE(m_engine.IsSuspended()) << "the frame runs to its end";
    Swipe({1, 1}, {1, 1});
    Swipe(m_no, m_yes);
    Swipe({1, 1}, m_yes);
    EXPECT_EQ(m_answers, "");
    EXPECT_TRUE(m_engine.IsSuspended());
    EXPECT_EQ(Input::Device().Current()[0].State, Touch::Phase::Cancelled);

    Swipe(m_yes, m_yes);
    // The first answer has made room for the second dialog, which ignores this tap because it
    // comes too early.
    SwipeAtOnce(m_yes, m_yes);
    EXPECT_EQ(m_answers, "yes ") << "a double tap is one answer";
    Swipe(m_no, m_no);
    EXPECT_EQ(m_answers, "yes no ");
    EXPECT_FALSE(m_dialogs.Current());
}

TEST_F(SystemDialogsTest, AcceptTheBackKeyOrAnAutomaticAnswer) {
    Ask();
    m_dialogs.Update(true);
    Ask(true);
    EXPECT_EQ(m_answers, "no ");
    // The automatic yes arrives with this Update, not inside Ask.
    m_dialogs.Update();
    EXPECT_EQ(m_answers, "no yes ");
}

TEST_F(SystemDialogsTest, AnswerYesWhenTheirTimeIsOver) {
    // The first round taps No before the time is up, the second lets the time run out. m_answers
    // is not cleared between them, so the second expects both answers.
    for (const auto& [ask, answers] : {std::pair(false, "no "), {true, "no yes "}}) {
        m_dialogs.Ask({.Title = "广告",
                       .No = "关闭",
                       .OnAnswered = [this](bool yes) { m_answers += yes ? "yes " : "no "; },
                       .Seconds = 3});
        const glm::vec2 leave = SystemDialogs::Button(false).Center();
        // The 30 frames in Swipe are enough for the dialogs above, but a timed one still ignores
        // its button then.
        Swipe(leave, leave);
        EXPECT_TRUE(m_dialogs.Current()) << "a second tap on the button that has opened it";
        EXPECT_EQ(m_dialogs.SecondsLeft(), 3);
        RunFrames(70); // real time also passes while the engine is suspended
        m_dialogs.Update();
        // After 30 frames the counter still shows 3; 70 more take it to 2.
        EXPECT_EQ(m_dialogs.SecondsLeft(), 2);
        // In the second round another 100 frames use up the rest, so a plain Update answers yes
        // without a touch.
        RunFrames(ask ? 100 : 0);
        ask ? m_dialogs.Update() : Swipe(leave, leave);
        EXPECT_EQ(m_answers, answers);
        EXPECT_FALSE(m_dialogs.Current() || m_dialogs.SecondsLeft());
    }
}

TEST_F(SystemDialogsTest, AreFullyDrawnInTheirFirstFrame) {
    const Offscreen screen({360, 640});
    Screen::Set(screen.Size());
    Renderer renderer;
    Ask();
    renderer.BeginFrame(screen.Size());
    SystemDialogPainter().Draw(m_dialogs, renderer);
    const Pixels picture = renderer.ReadScreen();

    // Gives the part of an area whose pixels have exactly this colour, so text and blended edges
    // lower the result.
    const auto share = [&](const Area& area, uint32_t rgb) {
        int count = 0;
        for (int y = int(area.Min.y); y < int(area.Max.y); ++y) {
            for (int x = int(area.Min.x); x < int(area.Max.x); ++x)
                count += picture.At(x, y) == Color::Rgb(rgb).ToBytes();
        }
        return float(count) / (area.Size().x * area.Size().y);
    };
    EXPECT_GT(share(SystemDialogs::Card(), 0xFFFFFF), 0.6f);
    EXPECT_GT(share(SystemDialogs::Button(true), 0x2F6FD6), 0.7f);
    EXPECT_LT(share(SystemDialogs::Button(true), 0x2F6FD6), 0.93f) << "its label covers some";
}

} // namespace
