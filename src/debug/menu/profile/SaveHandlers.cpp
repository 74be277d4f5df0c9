/*
 * Forwards presses to the managers of the save, inbox and daily login, which do the work; no state
 * is kept here besides the button reference.
 */
#include "debug/menu/profile/SaveHandlers.h"

#include "platform/interface/Button.h"
#include "profile/PlayerStateManager.h"
#include "profile/daily/DailyLoginBonusManager.h"
#include "profile/inbox/InboxManager.h"

namespace Zephrun {

DESCRIBE(ResetSaveButtonHandler, DebugButton)
DESCRIBE(DebugAddInboxRewards, DebugButton)
DESCRIBE(DebugDailyLoginHandler, Component, OnFakeLoginYesterdayClicked, m_fakeLoginYesterday)
DESCRIBE(FTUEDebugButtonManager, Component, Click, IsActive, m_phaseToReset)

void ResetSaveButtonHandler::Click() { PlayerStateManager::Instance()->DebugClearEntirePlayerState(); }

void DebugAddInboxRewards::Click() { InboxManager::AddTestRewards(); }

void DebugDailyLoginHandler::OnCreate() {
    Component::OnCreate();
    // Wired by hand, since this class is a plain Component and not a DebugButton.
    if (m_fakeLoginYesterday)
        m_fakeLoginYesterday->onClick.Add(this, &DebugDailyLoginHandler::OnFakeLoginYesterdayClicked);
}

void DebugDailyLoginHandler::OnFakeLoginYesterdayClicked() {
    // Without a manager the press does nothing.
    if (auto* manager = DailyLoginBonusManager::Instance()) manager->Debug_FakeLoginYesterday();
}

} // namespace Zephrun
