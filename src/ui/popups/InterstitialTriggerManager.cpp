/*
 * Collects the dialog rules and, on each of the four events it listens to, passes the live events
 * through CheckDialogTriggers(). That matches an event's content id with a rule's dialog id, and
 * gives the first rule that can show both the permission and the event. No dialog opens here: the
 * rule stores the two for its own later test.
 */
#include "ui/popups/InterstitialTriggerManager.h"

#include "core/events/PQEventDispatch.h"
#include "store/events/Event.h"
#include "store/events/EventsController.h"
#include "ui/popups/InterstitialTriggerController.h"

namespace Zephrun {

DESCRIBE(InterstitialTriggerManager, MonoSingleton<InterstitialTriggerManager>, Event_EventDataUpdated,
         Event_EventDefinitionsUpdated, Event_EventDataUpToDate, Event_MenuSystemPageOpened)

void InterstitialTriggerManager::OnCreate() {
    MonoSingleton::OnCreate();
    const auto lowest = PQEventDispatch::Priority::Lowest;
    PQEventDispatch::RegisterInterest(EventNames::EventDataUpdated, this, lowest);
    PQEventDispatch::RegisterInterest(EventNames::EventDefinitionsUpdated, this, lowest);
    PQEventDispatch::RegisterInterest(EventNames::EventDataUpToDate, this, lowest);
    PQEventDispatch::RegisterInterest(EventNames::MenuSystemPageOpened, this);
}

void InterstitialTriggerManager::RegisterDialogTriggers(InterstitialTriggerController& rule) {
    const Ref<InterstitialTriggerController> reference(&rule);
    if (std::ranges::find(m_interstitialTriggers, reference) == m_interstitialTriggers.end())
        m_interstitialTriggers.push_back(reference);
}

InterstitialTriggerController*
InterstitialTriggerManager::GetInterstitialTriggerControllerFromId(std::string_view contentId) const {
    // Nothing here takes entries out of the list, so one whose reference tests as null is passed
    // over.
    for (const Ref<InterstitialTriggerController>& rule : m_interstitialTriggers) {
        if (rule && rule->DialogId() == contentId) return rule.Get();
    }
    return nullptr;
}

bool InterstitialTriggerManager::IsInvitationDue(const Event& event) {
    return event.HasStarted() && !event.HasExpired() && !EventsController::HasEnteredEvent(event.EventId());
}

void InterstitialTriggerManager::CheckDialogTriggers() {
    std::vector<std::shared_ptr<Event>> events = EventsController::GetEventListWithInterstitial();
    // Highest priority first. The stable sort leaves equal priorities in the order they came: 2,
    // 5, 5 becomes 5, 5, 2.
    std::ranges::stable_sort(events, std::greater(),
                             [](const std::shared_ptr<Event>& event) { return event->Def().Priority(); });
    for (const std::shared_ptr<Event>& event : events) {
        if (!IsInvitationDue(*event)) continue;
        InterstitialTriggerController* const rule =
            GetInterstitialTriggerControllerFromId(event->Def().ContentId());
        if (!rule) continue;
        const bool canShow = rule->CanShow();
        // A refusal is written too, so a rule permitted in an earlier pass loses that when it can
        // no longer show.
        rule->SetPermissionToShow(canShow);
        if (!canShow) continue;
        rule->SetEventInstance(event);
        return;
    }
}

} // namespace Zephrun
