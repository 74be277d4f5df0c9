/*
 * Shows queued questions one at a time and reports each answer. Ask only adds to the queue;
 * Update, called between frames, suspends the engine, starts the clock and looks for an answer.
 * Once there is one, it removes the question, clears the state of that dialog, resumes the engine
 * and calls OnAnswered. The next question waits for the next Update.
 */
#include "platform/window/SystemDialogs.h"

#include "platform/input/Input.h"
#include "platform/interface/Canvas.h"
#include "platform/interface/Rectangle.h"
#include "platform/interface/ScreenMemory.h"
#include "platform/objects/Engine.h"
#include "platform/objects/Time.h"
#include "platform/window/Screen.h"

#include <cmath>

namespace platform {
namespace {

// The arguments are in interface units, relative to the centre of the screen.
Area ToPixels(const glm::vec2& center, const glm::vec2& size) {
    // At 1 pixel per unit on a screen of 720 by 1280, the card of 620 by 440 reaches from (50,
    // 420) to (670, 860).
    const glm::vec2 screenCenter = glm::vec2(Screen::Size()) / 2.0f;
    return {screenCenter + (center - size / 2.0f) * Canvas::PixelsPerUnit(),
            screenCenter + (center + size / 2.0f) * Canvas::PixelsPerUnit()};
}

constexpr glm::vec2 cardSize{620, 440};
constexpr glm::vec2 pageSize{660, 1160};
constexpr glm::vec2 buttonSize{256, 92};
constexpr double secondsWithoutButtons = 1; // in a dialog that answers by itself

glm::vec2 CardSize() {
    // Without a question, the ordinary card size applies.
    const SystemDialogs::Question* const question = SystemDialogs::Get().Current();
    return question && question->IsPage ? pageSize : cardSize;
}

std::optional<bool> ButtonAt(const SystemDialogs::Question& question, const glm::vec2& position) {
    for (const bool yes : {false, true}) {
        const std::string& label = yes ? question.Yes : question.No;
        if (!label.empty() && SystemDialogs::Button(yes).Contains(position)) return yes;
    }
    return std::nullopt;
}

} // namespace

SystemDialogs& SystemDialogs::Get() { return Engine::State<SystemDialogs>(); }

Area SystemDialogs::Card() { return ToPixels({0, 0}, CardSize()); }

Area SystemDialogs::Button(bool yes) {
    const Question* const question = Get().Current();
    // A single button is centred. Two have their centres 280 units apart, which leaves a gap of 24
    // between widths of 256. Either way the centre lies 90 units above the card's lower edge.
    const bool isAlone = question && (question->Yes.empty() || question->No.empty());
    const float side = isAlone ? 0 : 140;
    return ToPixels({yes ? side : -side, 90 - CardSize().y / 2}, buttonSize);
}

std::optional<int> SystemDialogs::SecondsLeft() const {
    const Question* const question = Current();
    if (!question || !question->Seconds || !m_shownAt) return std::nullopt;
    constexpr double rounding = 1e-6; // 3 s must not begin as 4
    const double left = *m_shownAt + *question->Seconds - Time::Real();
    // Just under 3 s still shows 3, and an overdue dialog shows 0 rather than a negative number.
    return static_cast<int>(std::ceil(std::max(left - rounding, 0.0)));
}

bool SystemDialogs::ShowsButtons() const {
    // Needs a waiting question. A timed dialog hides its buttons before its first update too,
    // while m_shownAt is empty.
    return !Current()->Seconds || (m_shownAt && Time::Real() - *m_shownAt >= secondsWithoutButtons);
}

bool SystemDialogs::TakesTaps() const {
    if (!m_shownAt) return false;
    // Time to see the buttons counts from when they appear, so a timed dialog adds the second for
    // which they are hidden.
    const double wait = Current()->Seconds ? secondsWithoutButtons : 0;
    return Time::Real() - *m_shownAt >= wait + ScreenMemory::SecondsToSee;
}

void SystemDialogs::Update(bool isBackPressed) {
    if (m_questions.empty()) return;
    Input::Device().Cancel(); // the game would never see these touches end
    Engine::Get().SetSuspended(true);

    const Question& current = m_questions.front();
    // It is first drawn between its first two updates, which can take long.
    if (m_updates < 2) m_shownAt = Time::Real();
    // The first two updates both set the start time, so a limit of 3 s runs from the second one.
    ++m_updates;
    std::optional<bool> answer = current.AutomaticAnswer;
    // The time limit is tested before the back key, so a press in the update where time runs out
    // still gives yes.
    if (!answer && current.Seconds && Time::Real() >= *m_shownAt + *current.Seconds) answer = true;
    if (!answer) answer = isBackPressed ? false : ReadTouches();
    if (!answer) return;

    // The question is moved out and the state cleared before the callback, so OnAnswered can
    // safely outlast its queue entry and may call Ask itself.
    const Question question = std::move(m_questions.front());
    m_questions.pop_front();
    m_touches = {};
    m_pressed.reset();
    m_shownAt.reset();
    m_updates = 0;
    Engine::Get().SetSuspended(false);
    question.OnAnswered(*answer);
}

// A button is clicked when a touch begins and ends on it.
std::optional<bool> SystemDialogs::ReadTouches() {
    for (const Touch& touch : m_touches.Current()) {
        const std::optional<bool> button = ButtonAt(m_questions.front(), touch.Position);
        if (touch.State == Touch::Phase::Began && TakesTaps()) m_pressed = button;
        // The test of `button` matters because two empty optionals are equal: a touch outside the
        // buttons would otherwise return here and skip NextFrame.
        if (touch.State == Touch::Phase::Ended && button && button == m_pressed) return button;
        if (touch.State == Touch::Phase::Ended || touch.State == Touch::Phase::Cancelled) m_pressed.reset();
    }
    // Not reached when a button was clicked, but Update then replaces m_touches as a whole.
    m_touches.NextFrame();
    return std::nullopt;
}

} // namespace platform
