/*
 * Plays a long chain of random actions and checks after each one that the game is still in order.
 * Act() draws an action by weight and performs it, Check() looks at the profile, the logged errors
 * and the screen, and the first failed check ends the test through Report(), with a picture and
 * the latest actions. Every draw comes from m_random, which is seeded by --gtest_random_seed, so
 * one more or one fewer draw anywhere changes the whole course after it.
 */
#include "platform/files/SettingsFile.h"
#include "platform/input/Typing.h"
#include "platform/text/Format.h"
#include "platform/text/Parse.h"
#include "platform/window/Screen.h"
#include "platform/window/SystemDialogs.h"
#include "profile/PlayerStateWriter.h"
#include "shell/flow/GameFlow.h"
#include "shell/flow/PauseSystem.h"
#include "shell/text/CorvaneEnumExtensions.h"
#include "tests/Autopilot.h"
#include "tests/GameTest.h"
#include "tests/TextFaults.h"
#include "ui/stacks/DialogSystem.h"
#include "ui/stacks/MenuSystem.h"

#include <deque>
#include <random>

namespace {

using namespace Zephrun;

// A player who presses, swipes, types and interrupts at random, in the menus and in runs.
class RandomPlay : public GameTest {
protected:
    RandomPlay() {
        OfferEvents();
        OfferDailyBonus();
        SetSetting("standInServer.content", "standins/server.xml");
        // The revive dialog stays open, so the random presses have to deal with it.
        SetReviveChoice(ReviveChoice::Leave);
    }

    void Act() {
        // The limits add up in thousandths: 550 of 1000 actions press a button, but only 3 restart
        // or kill the game, which makes about two in a test of 600 actions. To change one weight,
        // shift all limits after it.
        const int action = Draw(1000);
        if (action < 550) {
            PressSomeButton();
        } else if (action < 630) {
            Note("tap");
            TapAt(SomePoint());
        } else if (action < 720) {
            // Relies on the four directions having the values 0 to 3.
            const auto direction = static_cast<Direction>(Draw(4));
            Note("swipe", static_cast<int>(direction));
            Swipe(direction);
        } else if (action < 750) {
            Note("dash");
            for (int tap = 0; tap < 2; ++tap) TapAt(Screen::Size() / 2);
        } else if (action < 850) {
            // Up to 3.9 seconds. Outside a run, or while it is paused, Play() returns at once.
            Play(Draw(40) / 10.0);
        } else if (action < 940) {
            Note("wait");
            RunFor(Draw(120) / 60.0);
        } else if (action < 980) {
            Note("back");
            Back();
        } else if (action < 984) {
            Note("other window");
            PauseSystem::Instance()->PauseUnattendedRun();
        } else if (action < 988) {
            Note("hide");
            SetHidden(true);
            RunFor(0.1);
            // Up to 89 minutes pass while the game is hidden.
            PassTime(TimeSpan(std::chrono::minutes(Draw(90))));
            SetHidden(false);
        } else if (action < 992) {
            // From 10 hours back to 89 hours ahead, so the clock can also go backwards.
            const int hours = Draw(100) - 10;
            Note("clock", hours);
            Time::SetWallClock(Time::UtcNow() + TimeSpan(std::chrono::hours(hours)));
        } else if (action < 997) {
            Note("connection");
            SwitchConnection();
        } else {
            const bool isKilled = Draw(2);
            Note(isKilled ? "kill" : "restart");
            isKilled ? RestartAfterKill() : Restart();
            // An empty m_host stands for a working connection, so the next SwitchConnection() cuts
            // it instead of restoring it.
            m_host.clear();
        }
        // The action may have made the game quit, and the next one needs a running game.
        if (GameEngine().IsQuitting()) Restart();
        RunFor(0.1);
    }

    // What must hold at any time.
    void Check() {
        const PlayerState& profile = *PlayerState::Instance();
        EXPECT_GE(profile.Rings, 0);
        EXPECT_GE(profile.KorrinRings(), 0);
        EXPECT_GE(profile.Tickets, 0);
        std::vector<std::string> errors = TakeErrors();
        std::erase_if(errors, IsAboutGiftCode);
        EXPECT_EQ(errors, std::vector<std::string>{});

        // The place changes with every page and run.
        const std::string place = Place();
        // Counts the checks in a row that found the same place. A change sets the count back, so
        // the new place starts at 1, and the 1500th check there fails. The usual 600 actions can't
        // get that far, only a longer test can.
        if (place != std::exchange(m_place, place)) m_placeSince = 0;
        EXPECT_LT(++m_placeSince, 1500) << "there seems to be no way out of " << place;
        // While a page opens or closes, the stacks and the texts are between two states, so these
        // checks wait for a later action.
        if (!IsChanging()) {
            const PauseSystem& pauses = *PauseSystem::Instance();
            // In a run, a pause and an open menu page must come together. Paused with an empty
            // stack fails, and so does a page over a run that isn't paused. While the pause is
            // ending, the page must already be gone.
            const bool isPausePageDue = pauses.IsPaused() && !pauses.IsUnpausing();
            EXPECT_FALSE(GameFlow::RunInProgress() && isPausePageDue == MenuSystem::Instance()->Empty())
                << "a menu page covers a run, or nothing would end its pause";
            for (const std::string& fault : FindTextFaults()) EXPECT_TRUE(fault.empty()) << fault;
        }
    }

    void Report(int actions) {
        // The seed in the name keeps the pictures of different courses apart.
        Photograph(Format("build/random_play_{0}.png", GTEST_FLAG_GET(random_seed)));
        std::string recent;
        for (const std::string& action : m_recent) recent += action + ", ";
        GTEST_FAIL() << "after " << actions << " actions in " << m_place << ". The last ones: " << recent;
    }

private:
    // Returns 0 to count - 1. The count must be positive, because it is the divisor.
    int Draw(int count) { return static_cast<int>(m_random() % static_cast<unsigned>(count)); }
    // Whole hundredths from 0 to 99, so the far edges themselves are never hit.
    glm::vec2 SomePoint() { return glm::vec2(Screen::Size()) * glm::vec2(Draw(100), Draw(100)) / 100.0f; }

    // A value of 0 is left out: the swipe with the value 0 is noted as plain "swipe".
    void Note(const std::string& action, int value = 0) {
        m_recent.push_back(value ? Format("{0} {1}", action, value) : action);
        if (m_recent.size() > 30) m_recent.pop_front();
    }

    void PressSomeButton() {
        const std::vector<VisibleButton> buttons = VisibleButtons();
        if (buttons.empty()) return;
        // The foremost buttons are on the open dialog or page.
        const std::size_t last = buttons.size() - 1;
        // Half of the presses choose among the last 8 buttons, the others among the last 60. A
        // draw beyond the list ends at its first button: of 5 buttons, a draw of 37 takes index 0.
        const VisibleButton& button =
            buttons[last - std::min<std::size_t>(last, Draw(2) ? Draw(8) : Draw(60))];
        Note(button.Name);
        // Types only while a text field has the caret. The second text also erases a character
        // that takes several bytes.
        if (Typing::CaretPosition() && Draw(2)) TypeText(Draw(2) ? "ZEPHRUN\n" : "风\b12345\n");
        TapAt(button.Center);
    }

    // Plays a run with some care, so that it gets somewhere.
    void Play(double seconds) {
        if (!GameFlow::RunInProgress() || PauseSystem::Instance()->IsPaused()) return;
        Note("play");
        Autopilot(*this).PlayFor(seconds);
    }

    void SwitchConnection() {
        // Must be read before m_host changes, as both later lines depend on it. The first call
        // keeps the real host and puts a local port in its place, and the second call puts the
        // host back and empties m_host.
        const bool isLost = m_host.empty();
        if (isLost) m_host = SettingsFile::Get("gameServer.host");
        SettingsFile::Override("gameServer.host", isLost ? "127.0.0.1:1" : std::exchange(m_host, ""));
    }

    // The gift codes' page also logs what it tells the player: that a code is missing or refused.
    static bool IsAboutGiftCode(const std::string& error) {
        // The texts ask for a code, ask to wait, or begin with "redemption failed:", after which
        // the reason varies.
        return error == "请输入兑换码" || error == "请等待..." || error.starts_with("兑换失败:");
    }

    static bool IsChanging() {
        return MenuSystem::Instance()->IsTransitioning() || DialogSystem::Instance()->IsTransitioning();
    }

    // A system dialog counts as a place of its own, whatever lies behind it.
    static std::string Place() {
        if (SystemDialogs::Get().Current()) return "a system dialog";
        const auto menu = static_cast<MenuPageIdentifier>(MenuSystem::Instance()->CurrentPageID().Value);
        const auto dialog =
            static_cast<DialogPageIdentifier>(DialogSystem::Instance()->CurrentPageID().Value);
        return Format("{0} {1} {2}", CorvaneEnumExtensions::GetString(menu),
                      CorvaneEnumExtensions::GetString(dialog), GameFlow::RunInProgress() ? "run" : "");
    }

    std::mt19937 m_random{static_cast<unsigned>(GTEST_FLAG_GET(random_seed))};
    std::deque<std::string> m_recent;
    std::string m_place;
    int m_placeSince = 0; // in actions
    std::string m_host;   // of the game server, while the connection is lost
};

// ZEPHRUN_ACTIONS=30000 makes this a long test, and --gtest_random_seed gives it another course. For more
// actions than fit into ./test's time limit, start the program test_play itself.
TEST_F(RandomPlay, NeverBreaksTheGame) {
    const char* actions = std::getenv("ZEPHRUN_ACTIONS");
    const int count = ParseNumber<int>(actions ? actions : "").value_or(600);
    // Odd seeds begin with the tutorial and even ones skip it, as does the default seed, 0.
    if (GTEST_FLAG_GET(random_seed) % 2) PlayTutorial();
    Start();
    for (int action = 1; action <= count; ++action) {
        ASSERT_NO_THROW(Act());
        Check();
        if (HasFailure()) return Report(action);
    }
}

} // namespace
