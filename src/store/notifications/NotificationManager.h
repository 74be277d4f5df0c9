#pragma once

#include <cstdint>
#include <string>

namespace Zephrun {

// Manages the reminders that the player can enable or disable.
// PENDING: NotificationManager. Placeholder: only the notification types are declared.
class NotificationManager {
public:
    enum class NotificationType : int32_t {
        PlayReminder,
        TicketsRefilled,
        FreeSpriteDrop,
        EventIsEnding,
        CollectPrize,
        PushNotifications,
        KorrinRingReminder,
        KavumBoostReminder
    };

    // The device receives no push notifications in this edition.
    static bool IsDevicePushNotificationTokenAvailable() { return false; }
    static std::string GetDevicePushNotificationToken() { return {}; }
};

} // namespace Zephrun
