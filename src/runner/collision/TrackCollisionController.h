#pragma once

#include "core/objects/Visitor.h"
#include "platform/physics/CapsuleCollider.h"
#include "platform/physics/SphereCollider.h"

namespace Zephrun {

class AnimationController;
class BossInteractableMineController;
class BossMineController;
class Character;
class Dashpad;
class Enemy;
class EnemyAttack;
class Hoop;
class MainTrackMovementController;
class ObstacleCollision;
class PowerUp;
class Splitter;
class Spring;
class TrackObstacle;

// A contact whose outcome depends on the movement state.
struct CollisionData {
    enum class Result { None = 0, Hard = 1, Soft = 2, Bounce = 3 };

    Result m_result = Result::None;
    Ref<Collider> m_collider;
};

// Applies the effect of everything that the character touches on the track. It also switches between the
// standing and the rolling body collider.
class TrackCollisionController {
public:
    REFLECTED_RECORD
    using Result = CollisionData::Result;

    void Initialise(Character& character);
    void Reset() { EnableStandardCollider(); }

    // These two also resize the near-miss detector.
    void EnableStandardCollider();
    void EnableRollingCollider();
    void DisableAllColliders();

    void OnContactBegin(Collider& other);
    void TriggerKillPFXOfRightEnemy(const Enemy& enemy);

private:
    struct TriggerEnterVisitor : Visitor {
        Ref<platform::Collider> Collider; // of the contact that is being dispatched
    };

    void CopyColliders();
    void EnableColliders(bool standard, bool rolling);
    void BuildVisitor();
    template <class Element>
    auto Handler(void (TrackCollisionController::*touch)(Element&)) {
        return [this, touch](Element& element, Visitor&) { (this->*touch)(element); };
    }
    MainTrackMovementController& Movement() const;
    AnimationController& Animation() const;

    void TouchSpring(Spring& spring);
    void TouchPowerUp(PowerUp& powerUp);
    void TouchDashpad(Dashpad& dashpad);
    void TouchHoop(Hoop& hoop);
    void TouchSplitter(Splitter& splitter);
    void TouchEnemy(Enemy& enemy);
    void TouchEnemyAttack(EnemyAttack& attack);
    void TouchObstacle(ObstacleCollision& marker);
    void TouchInteractableBossMine(BossInteractableMineController& mine);
    void TouchBossMine(BossMineController& mine);

    void KillEnemy(Enemy& enemy);
    void SmashObstacle(TrackObstacle* obstacle);
    void StumbleOverObstacle(TrackObstacle& obstacle);
    bool IsInvincible() const;
    bool IgnoresObstacles() const;
    bool CanTakeSoftDamage() const;

    Ref<Spring> m_lastSpring;
    Ref<Character> m_character;
    Ref<CapsuleCollider> m_stardardCollider;
    Ref<SphereCollider> m_rollingCollider;
    TriggerEnterVisitor m_collisionVisitor;
};

} // namespace Zephrun
