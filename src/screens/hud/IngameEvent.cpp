#include "screens/hud/IngameEvent.h"

#include "platform/animation/Animator.h"
#include "store/events/Event.h"
#include "store/events/EventsController.h"

namespace Zephrun {

DESCRIBE_RECORD(IngameEvent::EventPanel, m_event, m_startAnim, m_leaveAnim)
DESCRIBE(IngameEvent, Component, ShowEvents, HideEvents, EventName, EventObjective, m_singleEvent,
         m_timeBetweenPanels, m_timePanelsOnScreen)

namespace {

const std::string noEvent;

} // namespace

// The controller keeps the event, so the texts outlive the call.
const std::string& IngameEvent::EventName() const {
    const auto event = EventsController::LastActiveEvent();
    return event ? event->Title() : noEvent;
}
const std::string& IngameEvent::EventObjective() const {
    const auto event = EventsController::LastActiveEvent();
    return event ? event->Info() : noEvent;
}

void IngameEvent::ShowEvents() {
    StopRoutines(); // the panel of an earlier run must not leave during this one
    m_showEvents = true;
    if (!m_singleEvent.m_event) return;
    StartRoutine(ShowEvent(m_singleEvent, {}));
    StartRoutine(HideEvent(m_singleEvent, {}));
}

void IngameEvent::HideEvents() {
    m_showEvents = false;
    if (m_singleEvent.m_event) m_singleEvent.m_event->SetActive(false);
}

Routine IngameEvent::ShowEvent(EventPanel thisEvent, EventPanel nextEvent) {
    if (!m_showEvents) co_return;
    if (thisEvent.m_event) {
        thisEvent.m_event->SetActive(true);
        auto* animator = thisEvent.m_event->Get<Animator>();
        if (animator && !thisEvent.m_startAnim.empty()) animator->Play(thisEvent.m_startAnim);
    }
    if (!nextEvent.m_event) co_return;
    co_await Seconds(m_timeBetweenPanels);
    StartRoutine(ShowEvent(nextEvent, {}));
}

Routine IngameEvent::HideEvent(EventPanel thisEvent, EventPanel nextEvent) {
    if (nextEvent.m_event) StartRoutine(HideEvent(nextEvent, {}));
    if (!thisEvent.m_event) co_return;
    if (m_showEvents) {
        co_await Seconds(m_timePanelsOnScreen);
        auto* animator = thisEvent.m_event ? thisEvent.m_event->Get<Animator>() : nullptr;
        if (animator && !thisEvent.m_leaveAnim.empty()) {
            const float length = animator->LengthOf(thisEvent.m_leaveAnim);
            animator->Play(thisEvent.m_leaveAnim);
            co_await Seconds(length);
        }
    }
    if (thisEvent.m_event) thisEvent.m_event->SetActive(false);
}

} // namespace Zephrun
