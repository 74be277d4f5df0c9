#pragma once

#include "content/scoring/Scoring.h"

namespace Zephrun {

class AnimationController;

// The characters' ability levels and the score multipliers that follow from them.
// PENDING: CharacterAbilityLevels. Placeholder: there is no instance, so no character has an ability.
class CharacterAbilityLevels {
public:
    static CharacterAbilityLevels* Instance() { return nullptr; }

    bool ThisCriteriaAffectsScore(CharacterDefines::Type /*type*/,
                                  Scoring::ScoreCriteria /*criteria*/) const {
        return false;
    }
    float GetUpgradableMultiplier(CharacterDefines::Type /*type*/,
                                  Scoring::ScoreCriteria /*criteria*/) const {
        return 1;
    }
    // Passes the character's ability level to its animator.
    void CheckAbilityStatus(AnimationController& /*animator*/, CharacterDefines::Type /*type*/) const {}
};

} // namespace Zephrun
