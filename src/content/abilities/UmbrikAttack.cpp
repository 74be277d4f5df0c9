#include "content/abilities/UmbrikAttack.h"

#include "content/abilities/UmbrikMineSweepController.h"
#include "content/placeables/Enemy.h"
#include "content/placeables/Splitter.h"
#include "platform/objects/Time.h"
#include "platform/physics/Body.h"
#include "presentation/boss/BossMineController.h"
#include "runner/character/Team.h"
#include "track/segments/ObstacleCollision.h"
#include "track/segments/TrackMovable.h"

namespace Zephrun {
namespace {

// From this share of a lane change on, the projectile takes the lane that the runner is moving into.
constexpr float targetLaneFromProgress = 0.4f;

TrackPiece::Lane LaneToSweep(const TrackRunner& runner) {
    const bool usesTarget = runner.ChangingLanes() && runner.ChangingLaneProgress() >= targetLaneFromProgress;
    return usesTarget ? runner.GetTargetLane() : runner.GetCurrentLane();
}

} // namespace

DESCRIBE(UmbrikAttack, TrackPlaceable, m_attack, m_attackFade, m_attackExplosion, m_attackFadeDuration,
         m_attackExplosionDuration, OnContactBegin)

// The pool calls this when it creates the projectile. Building the visitor in a run would allocate.
void UmbrikAttack::OnPrepare() { BuildVisitor(); }

void UmbrikAttack::Initialize(float distance) {
    const Character& character = *Team::RunningCharacter();
    m_lane = LaneToSweep(*character.TrackRunner());
    m_laneValid = true;
    m_maxDistance = distance;
    m_currentDistance = 0;
    m_endingTimeLeft.reset();

    Owner().SetParent(&character.CurrentSegment()->Owner());
    Owner().SetPose(character.CurrentPosition(), {1, 0, 0, 0});
    m_heightBeforeStep = character.CurrentPosition().y;
    m_speed = Get<SpeedDescriptor>();
    m_speed->ResetProgress(); // the last flight may have been cancelled
    m_attackMovable = Get<TrackMovable>();
    m_attackMovable->Initialize(m_lane);
    m_attackMovable->ForceActivate();

    m_attack->SetActive(true);
    m_attackFade->SetActive(false);
    m_attackExplosion->SetActive(false);
}

// No segment lists the projectile. If it stayed on the one where it started, it would be hidden when that
// segment is despawned, and appear again with the segment's next use.
void UmbrikAttack::OnStep() {
    m_heightBeforeStep = Get<Body>()->Position().y;
    const Character* character = Team::RunningCharacter();
    TrackSegment* segment = character ? character->CurrentSegment() : nullptr;
    if (segment && Owner().Parent() != &segment->Owner()) Owner().SetParent(&segment->Owner());
}

void UmbrikAttack::OnFrame() {
    if (m_endingTimeLeft) {
        *m_endingTimeLeft -= Time::Delta();
        if (*m_endingTimeLeft <= 0) ReturnToPool();
        return;
    }
    m_currentDistance += m_speed->GetSpeed() * Time::Delta();
    if (m_currentDistance >= m_maxDistance) DestroyAttack(false, true);
}

// --- Contacts ---

void UmbrikAttack::BuildVisitor() {
    Visitor& visitor = m_collisionVisitor.emplace();
    const auto explode = [this](Visitable&, Visitor&) { DestroyAttack(true, false); };
    visitor.AddVisitor<Enemy>([this](Enemy& enemy, Visitor&) {
        UmbrikMineSweepController::Instance()->BlastEnemy(enemy);
        DestroyAttack(false, false);
    });
    visitor.AddVisitor<ObstacleCollision>([this](ObstacleCollision& marker, Visitor&) {
        HitObstacle(marker.Owner().GetInAncestors<TrackObstacle>());
    });
    visitor.AddVisitor<Splitter>(explode);
    visitor.AddVisitor<BossInteractableMineController>(explode);
    visitor.AddVisitor<BossPermanentMineController>(explode);
}

void UmbrikAttack::OnContactBegin(Collider& other) {
    Visitable* element = Visitable::Find(other.Owner());
    if (!element) return;
    m_collisionVisitor->Collider = &other;
    element->Accept(*m_collisionVisitor);
}

void UmbrikAttack::HitObstacle(TrackObstacle* obstacle) {
    if (!obstacle) return;
    // If it is a wall, this step has already lifted the projectile to the top.
    Body& body = *Get<Body>();
    glm::vec3 position = body.Position();
    position.y = std::min(position.y, m_heightBeforeStep);
    body.SetPosition(position);
    const bool isMine = obstacle->m_type == TrackObstacle::Type::Mine;
    if (isMine) UmbrikMineSweepController::Instance()->BlastMine(*obstacle);
    DestroyAttack(!isMine, false);
}

// --- The ending ---

void UmbrikAttack::DestroyAttack(bool explode, bool fade) {
    m_attackMovable->ForceStop();
    m_attack->SetActive(false);
    if (!explode && !fade) return ReturnToPool();
    (explode ? m_attackExplosion : m_attackFade)->SetActive(true);
    const float duration = explode ? m_attackExplosionDuration : m_attackFadeDuration;
    m_endingTimeLeft = std::min(m_endingTimeLeft.value_or(duration), duration);
}

void UmbrikAttack::ReturnToPool() {
    m_attackFade->SetActive(false);
    m_attackExplosion->SetActive(false);
    m_attackMovable->Clear();
    UmbrikMineSweepController::Instance()->DestroyAttack(*this);
}

} // namespace Zephrun
