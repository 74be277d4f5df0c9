#pragma once

#include "debug/menu/DebugButton.h"
#include "presentation/tutorial/FTUEManager.h"

namespace platform {
class Button;
}

namespace Zephrun {

// Deletes the save and starts a new profile.
class ResetSaveButtonHandler : public DebugButton {
    REFLECTED
public:
    void Click() override;
};

// Puts four prize boxes into the inbox.
class DebugAddInboxRewards : public DebugButton {
    REFLECTED
public:
    void Click() override;
};

// Makes the daily login bonus available again.
class DebugDailyLoginHandler : public Component {
    REFLECTED
public:
    void OnFakeLoginYesterdayClicked();

protected:
    void OnCreate() override;

private:
    Ref<Button> m_fakeLoginYesterday;
};

// Starts phases of the tutorial again. The layout wires the button to Click.
class FTUEDebugButtonManager : public Component {
    REFLECTED
public:
    void Click() { FTUEManager::DebugResetPhases(static_cast<int32_t>(m_phaseToReset)); }
    bool IsActive() const { return FTUEManager::IsPhaseActive(m_phaseToReset); }

private:
    FTUEManager::Phase m_phaseToReset{}; // one or several
};

} // namespace Zephrun
