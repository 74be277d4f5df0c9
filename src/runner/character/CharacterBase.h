#pragma once

#include "platform/physics/Body.h"
#include "runner/animation/AnimationController.h"
#include "runner/motion/MainTrackMovementController.h"
#include "shell/CharacterDefines.h"

namespace Zephrun {

class CharacterSwapController;

// What the team and its swap need of a member: movement, animation, input and hibernation.
class CharacterBase : public Component {
    REFLECTED
public:
    CharacterDefines::Type GetCharacterType() const { return m_characterDefineType; }
    void SetCharType(CharacterDefines::Type type) { m_characterDefineType = type; }

    Zephrun::MainTrackMovementController& MainTrackMovementController() {
        return m_MainTrackMovementController;
    }
    const Zephrun::MainTrackMovementController& MainTrackMovementController() const {
        return m_MainTrackMovementController;
    }
    Zephrun::AnimationController& AnimationController() { return m_animationController; }
    Body* CharacterRigidBody() const { return m_rigidBody.Get(); }
    CharacterSwapController* SwapController() const;

    // Whether gestures steer the character. Always false while the game is paused.
    bool EnableInput() const;
    void SetEnableInput(bool enable) { m_characterInputEnabled = enable; }
    // A hibernating character does no work and hides its model.
    bool Hibernate() const { return m_hibernate; }
    void SetHibernate(bool hibernate) { m_hibernate = hibernate; }

    void SetActive(bool active);
    void StartTeamSwap(TrackPiece::Lane lane);

protected:
    void OnCreate() override;

    Zephrun::MainTrackMovementController m_MainTrackMovementController;
    Zephrun::AnimationController m_animationController;
    CharacterDefines::Type m_characterDefineType = CharacterDefines::Type::None;
    Ref<CharacterSwapController> m_characterSwapController;
    Ref<Body> m_rigidBody;
    bool m_characterInputEnabled = false;
    bool m_hibernate = false;
};

} // namespace Zephrun
