#include "store/notifications/DeepLinkingUtilities.h"

#include "presentation/tutorial/FTUEManager.h"
#include "shell/PQBuildConfiguration.h"
#include "ui/commands/CanForceMenuChange.h"
#include "ui/pages/PageIdentifiers.h"
#include "ui/scene/GuiInitializer.h"
#include "ui/stacks/MenuSystem.h"

namespace Zephrun {

void DeepLinkingUtilities::HandleReceivedNotifications(bool booting, std::string_view action,
                                                       const NotificationManager::Parameters& userInfo) {
    const auto pageName = userInfo.find("pageName");
    if (action != GoToPageNotificationAction || pageName == userInfo.end()) return;
    const auto page = ParseEnum<MenuPageIdentifier>(pageName->second);
    if (!page || *page == MenuPageIdentifier::None) return;
    if (pageName->second.starts_with("debug") && !PQBuildConfiguration::IsForDevelopers()) return;
    if (booting && !FTUEManager::IsFTUEActive())
        GuiInitializer::OverrideDefaultPage(*page);
    else if (!booting && CanForceMenuChange::ShouldChangeMenu())
        MenuSystem::Instance()->MoveToPage(*page, true);
}

} // namespace Zephrun
