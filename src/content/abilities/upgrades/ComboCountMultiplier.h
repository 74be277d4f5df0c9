#pragma once

#include "content/abilities/upgrades/BonusAbilityObject.h"
#include "content/scoring/Scoring.h"

namespace Zephrun {

// The ability to count one kind of score event several times in a combo.
class ComboCountMultiplier : public BonusAbilityObject {
    REFLECTED
public:
    int32_t Multiplier() const { return m_unlocked ? m_multiplier : 1; }

    int32_t m_multiplier = 2;
    Scoring::ScoreCriteria m_affectsScoreModifier = Scoring::ScoreCriteria::DistanceCovered;
};

} // namespace Zephrun
