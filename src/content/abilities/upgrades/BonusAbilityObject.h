#pragma once

#include "content/abilities/upgrades/NamedAbility.h"

namespace Zephrun {

// An ability that a character can unlock. CharacterAbilityLevels reports these, but the run does not apply
// them.
class BonusAbilityObject : public NamedAbility {
    REFLECTED
public:
    bool Unlocked() const { return m_unlocked; }

    bool m_unlocked = false;
};

} // namespace Zephrun
