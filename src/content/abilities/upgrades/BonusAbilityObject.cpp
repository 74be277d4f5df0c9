#include "content/abilities/upgrades/BonusAbilityObject.h"

#include "content/abilities/upgrades/ComboCountMultiplier.h"
#include "content/abilities/upgrades/ProtectionAbility.h"

DESCRIBE_ENUM(Zephrun::ProtectionAbility::ThreatType, None, Pincerlot, Rollgrub, Spike, Mine, Stingvane)

namespace Zephrun {

DESCRIBE(BonusAbilityObject, NamedAbility, m_unlocked)
DESCRIBE(ComboCountMultiplier, BonusAbilityObject, m_multiplier, m_affectsScoreModifier)
DESCRIBE(ProtectionAbility, BonusAbilityObject, m_protectsAgainst)

} // namespace Zephrun
