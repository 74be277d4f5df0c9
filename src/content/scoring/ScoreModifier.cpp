#include "content/scoring/ScoreModifier.h"

namespace Zephrun {

DESCRIBE(ScoreModifier, Component, m_multipliers, m_baseComboDelta, m_additionalComboDelta,
         m_comboTimeoutMultiplier)

float ScoreModifier::GetMultiplier(Scoring::ScoreCriteria criteria) const {
    const auto index = static_cast<std::size_t>(criteria);
    return index < m_multipliers.size() ? m_multipliers[index] : 1;
}

} // namespace Zephrun
