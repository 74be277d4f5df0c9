#pragma once

#include "content/scoring/Scoring.h"

namespace Zephrun {

// A set of tuning values for the score and the combo. The run does not read it.
class ScoreModifier : public Component {
    REFLECTED
public:
    // Returns 1 for a criterion that has no value.
    float GetMultiplier(Scoring::ScoreCriteria criteria) const;
    int32_t BaseComboDelta() const { return m_baseComboDelta; }
    int32_t AdditionalComboDelta() const { return m_additionalComboDelta; }
    float ComboTimeoutMultiplier() const { return m_comboTimeoutMultiplier; }

private:
    std::vector<float> m_multipliers = std::vector<float>(Scoring::CriteriaCount, 1); // indexed by criterion
    int32_t m_baseComboDelta = 0;
    int32_t m_additionalComboDelta = 0;
    float m_comboTimeoutMultiplier = 1;
};

} // namespace Zephrun
