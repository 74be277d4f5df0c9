#pragma once

#include "debug/menu/DebugButton.h"

namespace Zephrun {

// Grants gold rings, premium rings and, if set, the membership.
class DebugGainRingsHandler : public DebugButton {
    REFLECTED
public:
    void Click() override;

private:
    int32_t m_ringsToGive = 500;
    int32_t m_korrinRingsToGive = 10;
    bool m_addKavumBoost = false;
};

// Changes the global score multiplier.
class DebugModifyGM : public DebugButton {
    REFLECTED
public:
    void Click() override;
    float GlobalMultiplier() const;

private:
    int32_t m_modifyAmount = 1;
};

// Adds XP, or takes it away.
class DebugModifyXP : public DebugButton {
    REFLECTED
public:
    void Click() override;
    int32_t XP() const;
    int32_t Level() const; // as the player sees it, from 1

private:
    int32_t m_modifyAmount = 100;
};

// Takes the player back to the start of the XP ladder.
class DebugResetAllXP : public DebugButton {
    REFLECTED
public:
    void Click() override;
};

} // namespace Zephrun
