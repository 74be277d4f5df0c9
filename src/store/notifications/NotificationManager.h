#pragma once

#include <cstdint>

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
};

} // namespace Zephrun
