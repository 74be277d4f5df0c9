#include "tests/TutorialPlayer.h"

#include "platform/Errors.h"
#include "platform/objects/Time.h"
#include "platform/window/Screen.h"
#include "presentation/tutorial/FTUEManager.h"
#include "ui/pages/PageIdentifiers.h"
#include "ui/stacks/OverlaySystem.h"

using namespace Zephrun;

namespace {

constexpr double reactionTime = 0.5; // seconds

constexpr std::pair<OverlayPageIdentifier, TouchDriver::Direction> swipePrompts[] = {
    {OverlayPageIdentifier::gesture_left, TouchDriver::Direction::Left},
    {OverlayPageIdentifier::gesture_right, TouchDriver::Direction::Right},
    {OverlayPageIdentifier::gesture_up, TouchDriver::Direction::Up},
    {OverlayPageIdentifier::gesture_down, TouchDriver::Direction::Down}};

} // namespace

std::optional<TouchDriver::Direction> TutorialPlayer::AskedSwipe() {
    for (const auto& [page, direction] : swipePrompts) {
        if (OverlaySystem::Instance()->IsOpen(page)) return direction;
    }
    return {};
}

bool TutorialPlayer::IsAskedToDash() {
    return OverlaySystem::Instance()->IsOpen(OverlayPageIdentifier::ftue_text_box) &&
           TouchDriver::IsVisible("dashText");
}

void TutorialPlayer::Step() {
    const std::optional<Direction> swipe = AskedSwipe();
    if (!swipe && !IsAskedToDash()) {
        m_askedSince = -1;
        return m_game.RunFrame();
    }
    if (m_askedSince < 0) m_askedSince = Time::Real();
    if (Time::Real() - m_askedSince < reactionTime) return m_game.RunFrame();
    m_askedSince = -1;
    if (swipe)
        m_game.Swipe(*swipe);
    else
        Dash();
}

void TutorialPlayer::Dash() {
    for (int tap = 0; tap < 2; ++tap) m_game.TapAt(Screen::Size() / 2);
}

void TutorialPlayer::PlayUntil(const std::function<bool()>& condition, double timeout) {
    const double end = Time::Real() + timeout;
    while (!condition()) {
        if (Time::Real() > end) throw platform::Error("The tutorial did not get that far in time");
        Step();
    }
}

void TutorialPlayer::Finish() {
    PlayUntil([] { return !FTUEManager::GameplayTutorialInProgress(); });
}
