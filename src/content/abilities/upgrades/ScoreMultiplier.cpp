#include "content/abilities/upgrades/ScoreMultiplier.h"

#include "profile/PlayerState.h"

namespace Zephrun {

DESCRIBE(ScoreMultiplier, NamedAbility, m_affectsScoreModifier, m_multiplierValues, m_onlyActiveDuringDash,
         m_abilityMultiplierStringID)

int32_t ScoreMultiplier::CurrentLevel() const {
    const PlayerState* profile = PlayerState::Instance();
    return profile ? profile->GetCharacterState(m_affectsCharacterType) : 0;
}

float ScoreMultiplier::GetMultiplierAtLevel(int32_t level) const {
    if (m_multiplierValues.empty()) return 1;
    return m_multiplierValues[static_cast<std::size_t>(std::clamp(level, 0, GetNumMultipliers() - 1))];
}

} // namespace Zephrun
