#pragma once

#include "content/abilities/upgrades/NamedAbility.h"
#include "content/scoring/Scoring.h"

namespace Zephrun {

// Multiplies one kind of score for one character, by a factor that grows with the character's level.
class ScoreMultiplier : public NamedAbility {
    REFLECTED
public:
    Scoring::ScoreCriteria AffectsScoreModifier() const { return m_affectsScoreModifier; }
    bool OnlyActiveDuringDash() const { return m_onlyActiveDuringDash; }
    const std::string& AbilityMultiplierStringID() const { return m_abilityMultiplierStringID; }

    int32_t CurrentLevel() const;
    int32_t GetNumMultipliers() const { return static_cast<int32_t>(m_multiplierValues.size()); }
    float GetMultiplier() const { return GetMultiplierAtLevel(CurrentLevel()); }
    float GetNextMultiplier() const { return GetMultiplierAtLevel(CurrentLevel() + 1); }
    // A level outside the table gets the nearest value.
    float GetMultiplierAtLevel(int32_t level) const;

    Scoring::ScoreCriteria m_affectsScoreModifier = Scoring::ScoreCriteria::DistanceCovered;
    std::vector<float> m_multiplierValues{1}; // indexed by level
    bool m_onlyActiveDuringDash = false;
    std::string m_abilityMultiplierStringID; // a format that takes the bonus in percent
};

} // namespace Zephrun
