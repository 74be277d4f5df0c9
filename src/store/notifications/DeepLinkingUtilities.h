#pragma once

#include "store/notifications/NotificationManager.h"

namespace Zephrun {

// Opens the menu page that a notification names.
class DeepLinkingUtilities {
public:
    static constexpr std::string_view GoToPageNotificationAction = "GoToPage";

    // The parameters of a notification that opens the page.
    static NotificationManager::Parameters ToPage(std::string_view pageName) {
        return {{"action", std::string(GoToPageNotificationAction)}, {"pageName", std::string(pageName)}};
    }
    // `booting` means that the notification has started the game. An unknown page is ignored. Only the
    // developers' program has debug pages.
    static void HandleReceivedNotifications(bool booting, std::string_view action,
                                            const NotificationManager::Parameters& userInfo);
};

} // namespace Zephrun
