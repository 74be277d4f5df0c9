#include "screens/events/EventsButtonContentHandler.h"

#include "platform/animation/Animator.h"
#include "platform/interface/Button.h"
#include "platform/interface/ScrollView.h"
#include "platform/interface/Text.h"
#include "platform/objects/Time.h"
#include "store/events/EventsController.h"

DESCRIBE_ENUM(Zephrun::EventsButtonContentHandler::EventsButtonMode, WinKRR, EventName, TimerCountdown)

namespace Zephrun {

DESCRIBE(EventsButtonContentHandler, Component, ChooseNextMode, m_winKRR, m_eventName, m_eventNameText,
         m_timer, m_timerText, m_scrollRect, m_cycleTime, m_readingSpeed, m_numberOfOscillations,
         m_textScrollStartEndPause, m_buttonCallout, m_buttonCalloutAnimation)

void EventsButtonContentHandler::OnCreate() {
    Component::OnCreate();
    m_button = Owner().GetInAncestors<Button>(Object::Include::Inactive);
}

void EventsButtonContentHandler::OnEnable() {
    Component::OnEnable();
    ChooseNextMode();
}

void EventsButtonContentHandler::OnStart() {
    Component::OnStart();
    if (m_buttonCallout) m_buttonCallout->Play(m_buttonCalloutAnimation);
}

void EventsButtonContentHandler::OnDisable() {
    m_cycle.Stop();
    Component::OnDisable();
}

void EventsButtonContentHandler::ChooseNextMode() {
    m_cycle.Stop();
    if (IsActiveAndEnabled()) m_cycle = StartRoutine(Cycle());
}

Routine EventsButtonContentHandler::Cycle() {
    while (true) {
        m_bestEvent = EventsController::GetEventForLandingScreenEventButton();
        m_currentMode = NextMode();
        UpdateDisplayElements();
        Routine display = m_currentMode == EventsButtonMode::EventName        ? ShowName()
                          : m_currentMode == EventsButtonMode::TimerCountdown ? ShowCountdown()
                                                                              : ShowInvitation();
        co_await display;
    }
}

// Without an event, only the invitation is shown.
EventsButtonContentHandler::EventsButtonMode EventsButtonContentHandler::NextMode() const {
    if (!m_bestEvent || m_currentMode == EventsButtonMode::TimerCountdown) return EventsButtonMode::WinKRR;
    return static_cast<EventsButtonMode>(static_cast<int32_t>(m_currentMode) + 1);
}

void EventsButtonContentHandler::UpdateDisplayElements() const {
    const bool isShown = !m_button || m_button->interactable;
    m_winKRR->SetActive(isShown && m_currentMode == EventsButtonMode::WinKRR);
    m_eventName->SetActive(isShown && m_currentMode == EventsButtonMode::EventName);
    m_timer->SetActive(isShown && m_currentMode == EventsButtonMode::TimerCountdown);
}

Routine EventsButtonContentHandler::ShowInvitation() const { co_await Seconds(m_cycleTime); }

Routine EventsButtonContentHandler::ShowName() const {
    m_eventNameText->text = m_bestEvent->Title();
    const float width = m_scrollRect->Get<Rectangle>()->Size().x;
    const float excess = std::max(m_eventNameText->Width() - width, 0.0f);
    auto* const content = m_eventNameText->Get<Rectangle>();
    content->ResizeFromAnchor({width + excess, content->Size().y});
    m_scrollRect->SetPosition({0, 0});
    if (excess == 0) {
        co_await Seconds(m_cycleTime);
        co_return;
    }
    // A name that is twice as long as the view takes `m_readingSpeed` times longer.
    const auto swings = static_cast<float>(m_numberOfOscillations);
    const float distancePerSecond = width > 0 ? width * swings / m_cycleTime : 1;
    const float speed = swings / (m_cycleTime + m_readingSpeed * excess / distancePerSecond);
    co_await Seconds(m_textScrollStartEndPause);
    for (float position = 0; position <= swings;) {
        co_await NextFrame();
        position += speed * Time::Delta();
        const float swing = std::fmod(position, 2.0f);
        m_scrollRect->SetPosition({swing > 1 ? 2 - swing : swing, 0});
    }
    co_await Seconds(m_textScrollStartEndPause);
}

Routine EventsButtonContentHandler::ShowCountdown() const {
    for (float left = m_cycleTime; left > 0; left -= Time::Delta()) {
        m_timerText->text = m_bestEvent->TimeStatus();
        co_await NextFrame();
    }
}

} // namespace Zephrun
