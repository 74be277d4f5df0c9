#pragma once

#include "core/Platform.h"

#include <glm/vec3.hpp>

namespace Zephrun {

class BossMovementController;
class BossVorbekAnimationController;
class BossVorbekEffectsController;
class BossVorbekWeaponController;
class ZoneLighting;

// What Vorbek does in a run. He flies in and taunts the runner, then stays ahead and fires mines until the
// run ends. He cannot be defeated.
class BossVorbekBehaviour : public Component {
    REFLECTED
public:
    void StartBehaviour();

    BossVorbekWeaponController* WeaponController() const;
    BossMovementController* MovementController() const;
    BossVorbekEffectsController* EffectsController() const;

    // Sent by a mine that the runner has sent back, when it reaches the boss.
    void OnMineHit();

protected:
    void OnCreate() override;
    void OnStart() override;

private:
    void Event_StartRunning() { StartBehaviour(); }
    Routine Behave();
    Routine FlyIn();

    Ref<BossMovementController> m_movementController;
    Ref<BossVorbekAnimationController> m_animationController;
    Ref<BossVorbekWeaponController> m_weaponController;
    Ref<BossVorbekEffectsController> m_effectsController;

    // Offsets are relative to a point on the middle lane: beside the runner in the intro, and
    // m_splineOffsetFromCharacter ahead of the runner in the chase.
    glm::vec3 m_offsetFromTrack{0};
    float m_splineOffsetFromCharacter = 5;
    float m_movementSpeed = 10; // relative to the runner
    Ref<Object> m_vorbekRenderable;
    // Optional; it begins with his intro. BossLoader brings the zone's lighting back.
    Ref<ZoneLighting> m_stormLighting;
    glm::vec3 m_introStartOffset{-10, 0, -10};
    glm::vec3 m_introTauntOffset{-10, 0, -10};
    float m_introInitialPause = 2; // seconds

    RoutineHandle m_behaviour;
};

} // namespace Zephrun
