#pragma once

#include "shell/text/LanguageStringIdentifierFwd.h"
#include "store/notifications/NotificationManager.h"

namespace Zephrun {

// Decides which reminders the player gets, and when. It replaces the reminders of a type whenever the state
// that they depend on changes.
class NotificationScheduler : public MonoSingleton<NotificationScheduler> {
    REFLECTED
public:
    using NotificationType = NotificationManager::NotificationType;

    struct PlayReminderNotification {
        REFLECTED_RECORD
        bool m_enabled = true;
        int32_t m_triggerAfterDays = 3;
        std::vector<LanguageStringIdentifier> m_notificationTextPool;
    };
    struct KavumBoostNotification {
        REFLECTED_RECORD
        bool m_enabled = true;
        int32_t m_kavumBoostTimeLeftReminderInMinutes = 60;
        std::vector<LanguageStringIdentifier> m_notificationTextPool;
    };

    void RefreshReminders();
    void SchedulePlayReminders();
    void ScheduleKRRReminders();
    // Reminds the player before the membership ends.
    void OnKavumBoostTimeAltered();
    // Also schedules the reminders of a type that is switched on.
    void SetNotificationEnabled(NotificationType notificationType, bool enabled);

protected:
    void OnCreate() override;

private:
    void Event_PlayerStateLoadComplete(const PlayerState&) { RefreshReminders(); }
    void Event_PlayersAgeSet(PlayerStateWriter&) { RefreshReminders(); }
    void Event_PlayersAgeRangeSet(PlayerStateWriter&) { RefreshReminders(); }
    void Event_OnSpriteDropRefresh();
    void Event_OnTicketsRefreshed();
    static void SchedulePlayReminderNotification(const PlayReminderNotification& notification,
                                                 NotificationType type);

    std::vector<PlayReminderNotification> m_playReminderNotifications;
    PlayReminderNotification m_korrinRingNotification;
    KavumBoostNotification m_kavumBoostNotification;
};

} // namespace Zephrun
