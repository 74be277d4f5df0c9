#include "store/notifications/NotificationScheduler.h"

#include "core/events/PQEventDispatch.h"
#include "platform/objects/Random.h"
#include "profile/PlayerState.h"
#include "profile/prizes/SpriteDropManager.h"
#include "shell/text/LanguageStringIdentifier.h"
#include "shell/text/PQLanguage.h"
#include "store/notifications/DeepLinkingUtilities.h"
#include "store/tickets/TicketManager.h"
#include "store/vip/VipManager.h"

namespace Zephrun {

DESCRIBE_RECORD(NotificationScheduler::PlayReminderNotification, m_enabled, m_triggerAfterDays,
                m_notificationTextPool)
DESCRIBE_RECORD(NotificationScheduler::KavumBoostNotification, m_enabled,
                m_kavumBoostTimeLeftReminderInMinutes, m_notificationTextPool)
DESCRIBE(NotificationScheduler, MonoSingleton<NotificationScheduler>, Event_PlayerStateLoadComplete,
         Event_PlayersAgeSet, Event_PlayersAgeRangeSet, Event_OnSpriteDropRefresh, Event_OnTicketsRefreshed,
         m_playReminderNotifications, m_korrinRingNotification, m_kavumBoostNotification)

namespace {

using Type = NotificationManager::NotificationType;

// Cancels the reminders of the type. Returns whether the player wants new ones.
bool BeginSchedule(Type type) {
    if (NotificationManager::IsNull()) return false;
    NotificationManager::Instance()->CancelNotifications(type);
    const PlayerState* const profile = PlayerState::Instance();
    return profile && profile->IsNotificationEnabled(type);
}

void Schedule(LanguageStringIdentifier text, TimeSpan wait, Type type,
              NotificationManager::Parameters action = {}) {
    NotificationManager::Instance()->ScheduleNotification(PQLanguage::GetText(text), Time::UtcNow() + wait,
                                                          type, {}, std::move(action));
}

// The last of several texts is never drawn.
std::optional<LanguageStringIdentifier> DrawText(const std::vector<LanguageStringIdentifier>& pool) {
    if (pool.empty()) return {};
    const auto count = std::max(static_cast<int>(pool.size()) - 1, 1);
    return pool[static_cast<std::size_t>(Random::Range(0, count))];
}

} // namespace

void NotificationScheduler::OnCreate() {
    MonoSingleton::OnCreate();
    PQEventDispatch::RegisterInterest(EventNames::PlayerStateLoadComplete, this);
    PQEventDispatch::RegisterInterest(EventNames::OnSpriteDropRefresh, this);
    PQEventDispatch::RegisterInterest(EventNames::OnTicketsRefreshed, this);
    PQEventDispatch::RegisterInterest(EventNames::PlayersAgeSet, this);
    PQEventDispatch::RegisterInterest(EventNames::PlayersAgeRangeSet, this);
}

void NotificationScheduler::RefreshReminders() {
    SchedulePlayReminders();
    ScheduleKRRReminders();
    Event_OnSpriteDropRefresh();
    Event_OnTicketsRefreshed();
    OnKavumBoostTimeAltered();
}

void NotificationScheduler::SchedulePlayReminders() {
    if (!BeginSchedule(Type::PlayReminder)) return;
    for (const PlayReminderNotification& reminder : m_playReminderNotifications)
        SchedulePlayReminderNotification(reminder, Type::PlayReminder);
}

void NotificationScheduler::ScheduleKRRReminders() {
    if (BeginSchedule(Type::KorrinRingReminder))
        SchedulePlayReminderNotification(m_korrinRingNotification, Type::KorrinRingReminder);
}

void NotificationScheduler::SchedulePlayReminderNotification(const PlayReminderNotification& notification,
                                                             NotificationType type) {
    const auto text = DrawText(notification.m_notificationTextPool);
    if (notification.m_enabled && text)
        Schedule(*text, std::chrono::days(notification.m_triggerAfterDays), type);
}

void NotificationScheduler::Event_OnSpriteDropRefresh() {
    if (!BeginSchedule(Type::FreeSpriteDrop) || SpriteDropManager::IsNull()) return;
    const SpriteDropManager& drops = *SpriteDropManager::Instance();
    if (drops.IsSpriteDropReady()) return;
    Schedule(LanguageStringIdentifier::NOTIFICATION_NEW_SPRITE_AVAILABLE, drops.GetTimeUntilNextSpriteDrop(),
             Type::FreeSpriteDrop, DeepLinkingUtilities::ToPage("sprite_drop"));
}

void NotificationScheduler::Event_OnTicketsRefreshed() {
    if (!BeginSchedule(Type::TicketsRefilled) || TicketManager::IsNull()) return;
    const TicketManager& tickets = *TicketManager::Instance();
    const int32_t missing = tickets.CalcRefillTicketsNumber();
    if (missing == 0) return;
    const std::chrono::duration<float> afterNext(tickets.TicketRefreshTime() *
                                                 static_cast<float>(missing - 1));
    Schedule(LanguageStringIdentifier::NOTIFICATION_TICKETS_REFILLED,
             tickets.GetTimeUntilNextTicket() + std::chrono::round<TimeSpan>(afterNext),
             Type::TicketsRefilled, DeepLinkingUtilities::ToPage("events"));
}

void NotificationScheduler::OnKavumBoostTimeAltered() {
    if (!BeginSchedule(Type::KavumBoostReminder) || !m_kavumBoostNotification.m_enabled ||
        !VipManager::IsVip())
        return;
    const auto text = DrawText(m_kavumBoostNotification.m_notificationTextPool);
    if (!text) return;
    const TimeSpan remaining = std::chrono::seconds(VipManager::Instance()->GetRemainingVIPTimeInSeconds());
    const TimeSpan before =
        std::chrono::minutes(m_kavumBoostNotification.m_kavumBoostTimeLeftReminderInMinutes);
    Schedule(*text, std::max(remaining - before, TimeSpan()), Type::KavumBoostReminder);
}

void NotificationScheduler::SetNotificationEnabled(NotificationType notificationType, bool enabled) {
    if (NotificationManager::IsNull()) return;
    NotificationManager::Instance()->SetNotificationEnabled(notificationType, enabled);
    if (!enabled) return;
    switch (notificationType) {
    case Type::PlayReminder:
        return SchedulePlayReminders();
    case Type::TicketsRefilled:
        return Event_OnTicketsRefreshed();
    case Type::FreeSpriteDrop:
        return Event_OnSpriteDropRefresh();
    case Type::KorrinRingReminder:
        return ScheduleKRRReminders();
    case Type::KavumBoostReminder:
        return OnKavumBoostTimeAltered();
    case Type::EventIsEnding:
    case Type::CollectPrize:
    case Type::PushNotifications:
        return;
    }
}

} // namespace Zephrun
