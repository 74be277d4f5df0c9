#include "core/time/PQTime.h"
#include "profile/PlayerState.h"
#include "shell/text/LanguageStringIdentifier.h"
#include "shell/text/PQLanguage.h"
#include "store/events/EventsController.h"

// The reminders of the events that the player has entered.
namespace Zephrun {
namespace {

using TextId = LanguageStringIdentifier;
using NotificationType = NotificationManager::NotificationType;
using Reminder = EventsController::NotificationControl::Reminder;

constexpr std::array<EventsController::NotificationControl, 5> notificationControls{{
    {.EventClassification = EventDefinition::Classification::Daily,
     .Start = {.Send = true, .OffsetInHours = 9.5f}},
    {.EventClassification = EventDefinition::Classification::Global},
    {.EventClassification = EventDefinition::Classification::Ranking,
     .Finished = {.Send = true, .MinLocalRestrictedTime = 10, .MaxLocalRestrictedTime = 22}},
    {.EventClassification = EventDefinition::Classification::Progress, .IsMiniProgress = true},
    {.EventClassification = EventDefinition::Classification::Progress,
     .AboutToEnd = {.Send = true, .OffsetInHours = -1.5f}},
}};

TimeSpan FromHours(float hours) {
    return std::chrono::round<TimeSpan>(std::chrono::duration<double, std::ratio<3600>>(hours));
}

// Whether the player may be reminded at this time of the day. `time` is in UTC.
bool IsInWindow(const Reminder& reminder, DateTime time) {
    if (reminder.MinLocalRestrictedTime >= reminder.MaxLocalRestrictedTime) return true;
    const TimeSpan timeOfDay = time.ToLocal().TimeOfDay();
    return timeOfDay >= FromHours(reminder.MinLocalRestrictedTime) &&
           timeOfDay <= FromHours(reminder.MaxLocalRestrictedTime);
}

void Plan(const EventDefinition& event, const Reminder& reminder, NotificationType type, TextId defaultText) {
    NotificationManager* const manager = NotificationManager::Instance();
    const PlayerState* const profile = PlayerState::Instance();
    if (!reminder.Send || !manager || !profile || !profile->IsNotificationEnabled(type)) return;
    const DateTime time = event.Expiry() + FromHours(reminder.OffsetInHours);
    if (PQTime::Now() >= time || !IsInWindow(reminder, time) || !EventsController::AllowNotification(time))
        return;
    const int64_t hoursLeft =
        std::chrono::duration_cast<std::chrono::hours>(event.Expiry() - time).count() % 24;
    const TextId text = reminder.TextId == TextId::None ? defaultText : reminder.TextId;
    const DateTime deviceTime = Time::UtcNow() + (time - PQTime::Now());
    manager->ScheduleNotification(
        Format(PQLanguage::GetText(text), event.Title(), std::max<int64_t>(hoursLeft, 1)), deviceTime, type,
        Format("EventId_{0}", event.EventId()), {{"action", "GoToPage"}, {"pageName", "events"}});
}

} // namespace

const EventsController::NotificationControl*
EventsController::GetNotificationControl(Classification classification, bool miniProgress) {
    const auto found = std::ranges::find_if(notificationControls, [&](const NotificationControl& control) {
        return control.EventClassification == classification &&
               (classification != Classification::Progress || control.IsMiniProgress == miniProgress);
    });
    return found == notificationControls.end() ? nullptr : &*found;
}

bool EventsController::AllowNotification(DateTime time) {
    return NotNull() && HasEverEnteredEvent() &&
           time - FirstEventPlayTime() >=
               FromHours(Instance()->m_timeAfterFirstEventUntilNotificationsAllowed);
}

void EventsController::PlanNotifications() const {
    if (NotificationManager* manager = NotificationManager::Instance()) {
        manager->CancelNotifications(NotificationType::EventIsEnding);
        manager->CancelNotifications(NotificationType::CollectPrize);
    }
    for (const std::shared_ptr<Event>& event : m_events) event->SetupNotifications();
}

void EventDefinition::SetupNotifications(bool /*hasStarted*/, bool enteredEvent) const {
    if (EventsController::IsNull() || !enteredEvent || PQTime::Now() > m_expiry) return;
    const auto* const control = EventsController::GetNotificationControl(m_classification, IsMiniProgress());
    if (!control) return;
    Plan(*this, control->AboutToEnd, NotificationType::EventIsEnding, TextId::NOTIFICATION_EVENT_FINISHING);
    Plan(*this, control->Finished, NotificationType::CollectPrize, TextId::NOTIFICATION_EVENT_COMPLETED);
}

} // namespace Zephrun
