#pragma once

#include "core/systems/MonoSingleton.h"
#include "platform/objects/Engine.h"
#include "runner/animation/AnimationController.h"
#include "runner/character/CharacterParameters.h"
#include "runner/collision/Invincibility.h"
#include "runner/grapplex/GrapplexController.h"
#include "runner/motion/MainTrackMovementControllerParameters.h"
#include "runner/swap/CharacterSwapController.h"

namespace Zephrun {

// The default tuning of every controller, for characters that have no override component.
class CharacterDefaultParameters : public MonoSingleton<CharacterDefaultParameters> {
    REFLECTED
public:
    // Returns the parameters of the override component in the character's tree, or else the default ones.
    // Without an instance the built-in values apply.
    template <class Override, class Parameters>
    static Parameters& Select(Object& character, Parameters Override::*own,
                              Parameters CharacterDefaultParameters::*defaults) {
        if (Override* found = character.GetInSubtree<Override>(Object::Include::Inactive)) return found->*own;
        return Instance() ? Instance()->*defaults : Engine::State<Parameters>();
    }

    CharacterParameters m_characterParameters;
    MainTrackMovementControllerParameters m_mainTrackMovementControllerParameters;
    AnimationControllerParameters m_animationControllerParameters;
    CharacterSwapControllerParameters m_characterSwapControllerParameters;
    GrapplexControllerParameters m_grapplexControllerParameters;
    InvincibilityParameters m_invincibilityParameters;
    Ref<Object> m_characterCollidables; // its colliders are copied to characters that have none
};

} // namespace Zephrun
