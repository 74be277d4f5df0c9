#include "runner/animation/SMBCharacterHelper.h"

#include "runner/animation/CharacterAnimationEvents.h"
#include "runner/character/Team.h"

DESCRIBE_ENUM(Zephrun::SMBCharacterHelper::Operation, None, SwitchToBall, SwitchToSkeleton)

namespace Zephrun {

DESCRIBE(SMBCharacterHelper, StateBehaviour, m_onEnterOperation, m_onExitOperation)

void SMBCharacterHelper::Perform(Operation operation) {
    Character* runner = Team::RunningCharacter();
    CharacterAnimationEvents* model =
        runner ? runner->MainTrackMovementController().AnimationEvents() : nullptr;
    if (!model) return;
    if (operation == Operation::SwitchToBall) model->ForceSwitchToBall();
    if (operation == Operation::SwitchToSkeleton) model->ForceSwitchToSkeleton();
}

} // namespace Zephrun
