#pragma once

#include "core/geometry/LightweightTransform.h"
#include "core/objects/Visitable.h"
#include "platform/maths/Curve.h"
#include "presentation/boss/BossEffectsReferences.h"
#include "track/segments/TrackPiece.h"

namespace platform {
class Collider;
}

namespace Zephrun {

class BossVorbekBehaviour;
class Character;

// A mine that the boss has fired. It flies to a staging point above its lane and travels there, ahead of the
// runner. When its marker comes near, it drops onto it. It can only be touched after it has landed.
class BossMineController : public Component {
    REFLECTED
public:
    using EffectsReferences = BossEffectsReferences;

    // The weapon's tuning of a flight. Times are in seconds.
    struct Flight {
        float FiringDuration; // from the boss to the staging point
        float StagingHeight;
        float FallToGroundDuration;
        float TimeToDodgeMine; // how far the staging point is ahead of the runner
        glm::vec3 FiringRotations;
        float RotationTime;
        Curve RotationCurve1;
        Curve RotationCurve2;
        glm::vec3 StagingQueueOffset;
        float StagingQueueSmoothingTime;
    };
    void StartFiring(Flight flight);

    void EnableCollider();
    void DisableCollider();
    void OnHitCharacter();
    // A dashing runner breaks the mine to pieces.
    void Smash();
    // Ends the mine wherever it is. It shrinks away in a puff of smoke.
    void FizzleOut();

    // The weapon sets these before StartFiring().
    Ref<Object> SourceBoss; // where mines leave the boss
    glm::vec3 SourceBossOffset{0};
    LightweightTransform MineDestination;
    Ref<BossVorbekBehaviour> BossBehaviour;
    TrackPiece::Lane Lane = TrackPiece::Lane::Middle;

protected:
    void OnCreate() override;

    Routine ShrinkShadowAndMark();
    static void TriggerEffects(const EffectsReferences& effects) { effects.Play(); }
    // Hides the mine at once. It stays for some seconds, so that its effects can end.
    void Vanish(float seconds);
    virtual void Event_ResetToOrigin(const glm::mat4& resetTransform);

private:
    void SetShadowEnabled(bool enabled);
    void HideLandingMark();
    Routine Fly();
    Routine FlyToStagingPoint(Ref<Character> character);
    Routine WaitAtStagingPoint(Ref<Character> character);
    Routine Drop();
    Routine Spin();
    Routine ShrinkModel();
    glm::vec3 StagingPoint() const;
    glm::vec3 TargetQueueOffset() const;
    float RunnerZ() const; // of the boss's runner
    void PlaceOnRoad(Object& object, float height) const;

    Ref<Collider> m_collider;
    EffectsReferences m_onCreate;
    EffectsReferences m_onLower;
    EffectsReferences m_onLand;
    EffectsReferences m_onExpire;
    Ref<Object> m_model;
    Ref<Object> m_shadow;      // optional; shown from the drop on
    Ref<Object> m_landingMark; // optional; shows from the start where the mine will land
    float ShadowZOffset = 0;
    Curve m_shadowScaleCurve; // over the drop

    Flight m_flight;
    float m_stagingDistance = 0; // from the boss's runner, along z
    glm::vec3 m_currentQueueOffset{0};
};

// A mine that the runner can send back to the boss.
class BossInteractableMineController : public BossMineController, public Visitable {
    REFLECTED
public:
    void OnAttackedByCharacter();
    void Accept(Visitor& visitor) override { visitor.Visit(*this); }

protected:
    void Event_ResetToOrigin(const glm::mat4& resetTransform) override;

private:
    Routine ReturnToBoss();

    float m_returnSpeed = 10;
    float m_returnArcHeight = 1;
    float m_distanceFromBossToExplode = 1;
    EffectsReferences m_returnEffects;
    EffectsReferences m_explosionEffects;

    bool m_isReturning = false;
    glm::vec3 m_returnPosition{0}; // without the arc
};

// A mine that the runner must avoid.
class BossPermanentMineController : public BossMineController, public Visitable {
    REFLECTED
public:
    void Accept(Visitor& visitor) override { visitor.Visit(*this); }
};

} // namespace Zephrun
