#pragma once

#include "core/Platform.h"

namespace Zephrun {

// The tuning of a team member's movement during the team swap.
// PENDING: CharacterSwapController. The curves, the offset and the override component are missing.
struct CharacterSwapControllerParameters {
    REFLECTED_RECORD
    float m_fallBackDistance = 20;
    float m_characterSwapTime = 2;
};

// Moves a team member beside the running character during the team swap.
// PENDING: CharacterSwapController. Placeholder: it does not move the character.
class CharacterSwapController : public Component {
    REFLECTED
public:
    void StartSwap() {}
    void Deactivate() {}
};

} // namespace Zephrun
