#include "server/ServerStatusHelpers.h"

#include "platform/interface/Button.h"
#include "profile/PlayerStateManager.h"
#include "server/ServerDispatch.h"

namespace Zephrun {

DESCRIBE(ServerConflictUIHelper, Component, SyncCloud, SyncDevice, AccountChanged)
DESCRIBE(ServerConnectionButtonHelper, Component)

void ServerConflictUIHelper::SyncCloud() {
    if (auto* const profile = PlayerStateManager::Instance()) profile->ResolveConflictAcceptServerVersion();
}

void ServerConflictUIHelper::SyncDevice() {
    if (auto* const profile = PlayerStateManager::Instance()) profile->ResolveConflictAcceptLocalVersion();
}

void ServerConnectionButtonHelper::OnCreate() { m_button = Get<Button>(); }

void ServerConnectionButtonHelper::OnFrame() {
    if (m_button)
        m_button->interactable =
            ServerDispatch::GetConnectionState() != ServerDispatch::ConnectionState::NoInternet;
}

} // namespace Zephrun
