#pragma once

#include "content/abilities/upgrades/BonusAbilityObject.h"

namespace Zephrun {

// An ability that protects a character against one kind of threat.
class ProtectionAbility : public BonusAbilityObject {
    REFLECTED
public:
    enum class ThreatType : int32_t {
        None = 0,
        Pincerlot = 1,
        Rollgrub = 2,
        Spike = 3,
        Mine = 4,
        Stingvane = 5
    };

    ThreatType ProtectsAgainst() const { return m_protectsAgainst; }

    ThreatType m_protectsAgainst = ThreatType::None;
};

} // namespace Zephrun
