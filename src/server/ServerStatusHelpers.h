#pragma once

#include "core/Platform.h"

namespace platform {
class Button;
}

namespace Zephrun {

// The actions of the buttons on the pages "cloud_conflict" and "account_changed".
class ServerConflictUIHelper : public Component {
    REFLECTED
public:
    // Each keeps one of the two profiles and drops the other.
    void SyncCloud();
    void SyncDevice();
    void AccountChanged() {} // the session has already taken over the other account
};

// Disables the button on its object while the device has no network.
class ServerConnectionButtonHelper : public Component {
    REFLECTED
protected:
    void OnCreate() override;
    void OnFrame() override;

private:
    Ref<Button> m_button;
};

} // namespace Zephrun
