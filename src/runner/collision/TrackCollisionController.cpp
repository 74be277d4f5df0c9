#include "runner/collision/TrackCollisionController.h"

#include "content/abilities/Magnetizer.h"
#include "content/placeables/Dashpad.h"
#include "content/placeables/Enemy.h"
#include "content/placeables/EnemyAttack.h"
#include "content/placeables/Hoop.h"
#include "content/placeables/PowerUpManager.h"
#include "content/placeables/Splitter.h"
#include "content/placeables/Spring.h"
#include "content/scoring/Scoring.h"
#include "core/objects/ObjectUtils.h"
#include "presentation/boss/BossMineController.h"
#include "presentation/tutorial/OverlayTrigger.h"
#include "presentation/tutorial/RewindCheckpoint.h"
#include "presentation/tutorial/SlowdownCheckpoint.h"
#include "profile/PlayerStats.h"
#include "runner/character/Character.h"
#include "runner/character/CharacterDefaultParameters.h"
#include "runner/collision/NearMissController.h"
#include "track/segments/ObstacleCollision.h"

namespace Zephrun {

DESCRIBE_RECORD(TrackCollisionController, m_stardardCollider, m_rollingCollider)

void TrackCollisionController::Initialise(Character& character) {
    m_character = &character;
    if (character.NearMissDetector()) {
        CopyColliders();
        EnableStandardCollider();
    }
    BuildVisitor();
}

// --- The body colliders ---

void TrackCollisionController::CopyColliders() {
    const CharacterDefaultParameters* defaults = CharacterDefaultParameters::Instance();
    const Object* source = defaults ? defaults->m_characterCollidables.Get() : nullptr;
    if (!source || (m_stardardCollider && m_rollingCollider)) return;
    if (const CapsuleCollider* capsule = source->Get<CapsuleCollider>())
        m_stardardCollider = &ObjectUtils::CopyComponent(*capsule, m_character->Owner());
    if (const SphereCollider* sphere = source->Get<SphereCollider>())
        m_rollingCollider = &ObjectUtils::CopyComponent(*sphere, m_character->Owner());
}

void TrackCollisionController::EnableColliders(bool standard, bool rolling) {
    if (m_stardardCollider) m_stardardCollider->SetEnabled(standard);
    if (m_rollingCollider) m_rollingCollider->SetEnabled(rolling);
}

void TrackCollisionController::EnableStandardCollider() {
    EnableColliders(true, false);
    if (NearMissController* detector = m_character->NearMissDetector()) detector->SetShapeRunning();
}

void TrackCollisionController::EnableRollingCollider() {
    EnableColliders(false, true);
    if (NearMissController* detector = m_character->NearMissDetector()) detector->SetShapeRolling();
}

void TrackCollisionController::DisableAllColliders() { EnableColliders(false, false); }

// --- Dispatch ---

void TrackCollisionController::BuildVisitor() {
    using Self = TrackCollisionController;
    Visitor& visitor = m_collisionVisitor;
    visitor.AddVisitor<Spring>(Handler(&Self::TouchSpring));
    visitor.AddVisitor<PowerUp>(Handler(&Self::TouchPowerUp));
    visitor.AddVisitor<Dashpad>(Handler(&Self::TouchDashpad));
    visitor.AddVisitor<Hoop>(Handler(&Self::TouchHoop));
    visitor.AddVisitor<Enemy>(Handler(&Self::TouchEnemy));
    visitor.AddVisitor<OverlayTrigger>([](OverlayTrigger& trigger, Visitor&) { trigger.Trigger(); });
    visitor.AddVisitor<RewindCheckpoint>([](RewindCheckpoint& point, Visitor&) { point.OnPlayerEnter(); });
    visitor.AddVisitor<SlowdownCheckpoint>(
        [](SlowdownCheckpoint& point, Visitor&) { point.OnPlayerEnter(); });
    visitor.AddVisitor<EnemyAttack>(Handler(&Self::TouchEnemyAttack));
    visitor.AddVisitor<Splitter>(Handler(&Self::TouchSplitter));
    visitor.AddVisitor<ObstacleCollision>(Handler(&Self::TouchObstacle));
    visitor.AddVisitor<BossInteractableMineController>(Handler(&Self::TouchInteractableBossMine));
    visitor.AddVisitor<BossPermanentMineController>(Handler(&Self::TouchBossMine));
}

void TrackCollisionController::OnContactBegin(Collider& other) {
    if (Movement().IsDeadState()) return;
    Visitable* element = Visitable::Find(other.Owner());
    if (!element) return;
    m_collisionVisitor.Collider = &other;
    element->Accept(m_collisionVisitor);
}

MainTrackMovementController& TrackCollisionController::Movement() const {
    return m_character->MainTrackMovementController();
}

AnimationController& TrackCollisionController::Animation() const {
    return m_character->AnimationController();
}

// --- Objects that move or reward the runner ---

void TrackCollisionController::TouchSpring(Spring& spring) {
    // The jump ends a roll, and the standing collider then touches the same spring again.
    if (m_lastSpring == &spring && (Movement().IsSpringJumping() || Movement().IsSpringJumpingToRails()))
        return;
    if (m_lastSpring) m_lastSpring->Reset();
    m_lastSpring = &spring;
    Scoring::AddScore(Scoring::ScoreCriteria::SpringHit, 1);
    PlayerStats::IncreaseStatBy(PlayerStats::GenericStat::UsedSpring, 1);
    spring.PlayReaction();

    const Track::Type target = spring.TargetLevel();
    if (target == Track::Type::Main) Movement().TriggerSpringJump();
    if (target == Track::Type::Rails) Movement().TriggerJumpToRails();
}

void TrackCollisionController::TouchPowerUp(PowerUp& powerUp) {
    using Stat = PlayerStats::GenericStat;
    constexpr float smallBundle = 10;
    constexpr float largeBundle = 20;
    const auto countPowerUp = [](Stat stat) {
        PlayerStats::IncreaseStatBy(stat, 1);
        PlayerStats::IncreaseStatBy(Stat::CollectedPowerup, 1);
    };
    switch (powerUp.PowerUpType()) {
    case PowerUp::Type::Grapplex:
        Movement().TriggerJumpToGrapplex();
        countPowerUp(Stat::UsedGrapplex);
        break;
    case PowerUp::Type::Magnet:
        m_character->SetMagnetMode(true, MagneticObject::Rings);
        countPowerUp(Stat::CollectedMagnet);
        break;
    case PowerUp::Type::Shield:
        m_character->SetShieldMode(true);
        countPowerUp(Stat::CollectedShield);
        break;
    case PowerUp::Type::ScoreDoubler:
        m_character->SetScoreDoublerMode(true);
        countPowerUp(Stat::CollectedScoreDoubler);
        break;
    case PowerUp::Type::RingsSmall:
        Animation().SmallRingsCollect();
        Scoring::AddScore(Scoring::ScoreCriteria::RingsCollected, smallBundle);
        PlayerStats::IncreaseStatBy(Stat::RingsBundleSmallCollected, 1);
        break;
    case PowerUp::Type::RingsLarge:
        Animation().LargeRingsCollect();
        Scoring::AddScore(Scoring::ScoreCriteria::RingsCollected, largeBundle);
        PlayerStats::IncreaseStatBy(Stat::RingsBundleBigCollected, 1);
        break;
    case PowerUp::Type::KorrinRing:
        Animation().KRRCollect();
        PowerUpManager::KRRCollected();
        break;
    default:
        break;
    }
    powerUp.Collect();
}

void TrackCollisionController::TouchDashpad(Dashpad& dashpad) {
    Scoring::AddScore(Scoring::ScoreCriteria::DashPadHit, 1);
    Movement().TriggerDashpadding();
    Animation().TriggerDashpad();
    PlayerStats::IncreaseStatBy(PlayerStats::GenericStat::UsedDashpad, 1);
    dashpad.DeactivateCollider();
}

void TrackCollisionController::TouchHoop(Hoop& hoop) {
    Scoring::AddScore(Scoring::ScoreCriteria::Hoop, 1);
    Animation().Hooped();
    PlayerStats::IncreaseStatBy(PlayerStats::GenericStat::EnteredHoop, 1);
    hoop.DeactivateCollider();
}

void TrackCollisionController::TouchSplitter(Splitter& splitter) {
    using enum TrackPiece::Lane;
    TrackRunner& runner = *m_character->TrackRunner();
    TrackPiece::Lane lane = splitter.LaneToGo();
    // After a late swipe, no room may be left before the fork to cross the middle lane, where splitters
    // stand.
    if (runner.ChangingLanes())
        lane = runner.GetCurrentLane() == Middle ? runner.GetTargetLane() : runner.GetCurrentLane();
    runner.ForceMoveToLane(lane);
}

} // namespace Zephrun
