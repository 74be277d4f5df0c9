#pragma once

#include "platform/objects/EventList.h"
#include "screens/team/CharacterSelectPage.h"

namespace Zephrun {

// Raises the event of the slot that the team builder was opened on.
class CharacterSelectEvents : public Component {
    REFLECTED
public:
    // The event follows late in the frame.
    void FireEvents() { m_enabled = true; }

protected:
    void OnEnable() override { m_selectedMode = CharacterSelectPage::ScreenSelectMode(); }
    void OnLate() override;

private:
    CharacterSelectPage::SelectMode m_selectedMode = CharacterSelectPage::SelectMode::CharacterCentre;
    bool m_enabled = false;
    EventList m_OnEnableLeft;
    EventList m_OnEnableCentre;
    EventList m_OnEnableRight;
};

// Each time it is enabled, it raises an event if the team builder's current character has just passed an
// evolution.
class CharacterEvolveEvents : public Component {
    REFLECTED
protected:
    void OnEnable() override;
    void OnDisable() override { m_OnDisable.Raise(); }

private:
    EventList m_OnEvolve1;
    EventList m_OnEvolve2;
    EventList m_OnDisable;
};

} // namespace Zephrun
