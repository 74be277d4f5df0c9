#pragma once

#include <cstdint>

namespace Zephrun {

// Will remind players of what waits for them. So far there are only the kinds of reminders that they can
// switch.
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
