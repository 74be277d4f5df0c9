#pragma once

#include "ui/pages/MenuPage.h"

namespace Zephrun {

// Shows how the XP of the three team slots grows, and then moves on to the missions' prizes.
class TeamXpPage : public MenuPage {
    REFLECTED
public:
    void Show(const Value& parameters) override;
    // The animation of a slot, from 0 to 2, has ended. After the last one, the page stays for a moment.
    void ExperienceLevelReached(int32_t slot);
    void SkipDelay();

protected:
    void OnCreate() override;

private:
    Routine ClosePageAfterDelay();

    float m_closePageDelay = 1;
    uint32_t m_iReadyToClose = 0; // a bit for each slot that has ended, and ClosingBit
    RoutineHandle m_closing;
};

} // namespace Zephrun
