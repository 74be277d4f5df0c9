/*
 * Manages the life of a pooled placeable, from hiding or breaking it to resetting it for its next
 * use, and works out its lane and pose. OnCreate() looks up the optional components beside it
 * once, and Despawn() uses those references to reset them before the object goes back to its pool.
 * Banishing lasts until Despawn() clears the flag.
 */
#include "track/segments/TrackPlaceable.h"

#include "content/placeables/ContactEffectSource.h"
#include "content/placeables/Dashpad.h"
#include "content/placeables/Enemy.h"
#include "content/placeables/EnemyAttack.h"
#include "content/placeables/PowerUp.h"
#include "content/placeables/PowerUpManager.h"
#include "content/placeables/Spring.h"
#include "platform/maths/Rotations.h"
#include "platform/physics/Body.h"
#include "platform/physics/Collider.h"
#include "presentation/boss/BossMine.h"
#include "profile/PlayerStats.h"
#include "track/segments/TrackMovable.h"
#include "track/segments/TrackObstacle.h"
#include "track/supply/TrackResourcesManager.h"

namespace Zephrun {

DESCRIBE(TrackPlaceable, Component, m_lane, m_laneValid, m_grapplexAngle, m_spline, SetDistance)

void TrackPlaceable::OnCreate() {
    m_movable = Get<TrackMovable>();
    m_spring = Get<Spring>();
    m_enemy = Get<Enemy>();
    m_powerup = Get<PowerUp>();
}

vxPrefabPool& TrackPlaceable::Pools() const { return *TrackResourcesManager::ObjectPools(); }

bool TrackPlaceable::IsThreat() const { return m_enemy || Get<EnemyAttack>() || Get<BossMine>(); }

void TrackPlaceable::Banish() {
    // Deactivating alone would not last, because SetHidden(false) activates the object unless this
    // flag is set.
    m_isBanished = true;
    Owner().SetActive(false);
}

void TrackPlaceable::Break() {
    // The effects and the fizzle are started before Banish() deactivates the object.
    ContactEffectSource::PlayAll(Owner());
    if (BossMine* marker = Get<BossMine>()) marker->FizzleOut();
    Banish();
}

void TrackPlaceable::Despawn() {
    // A pooled object outlives its use, so a kept reference does not become null. The changed
    // number shows that the use has ended.
    ++m_spawnNumber;
    m_isBanished = false;
    if (m_movable) m_movable->Clear();
    if (m_spring) Spring::Despawn(*m_spring, Pools());
    if (m_enemy) m_enemy->Clear();
    if (m_powerup && m_powerup->m_powerUpType == PowerUp::Type::KorrinRing) {
        // Banish() deactivates the object, so a ring that is still active here counts as missed.
        // The manager is told in both cases.
        const bool wasMissed = Owner().IsActive();
        if (wasMissed) PlayerStats::IncreaseStatBy(PlayerStats::GenericStat::KRRMissedAprox, 1);
        PowerUpManager::KRRDespawned();
    }
    Pools().Despawn(&Owner());
}

void TrackPlaceable::SetDistance(float distance) {
    const glm::vec3 position = Owner().LocalPosition();
    Owner().SetLocalPosition({position.x, position.y, distance});
}

void TrackPlaceable::CopyMovability(const TrackMovable* prototype) {
    if (m_movable) m_movable->CopyMovement(prototype);
}

TrackPiece::Lane TrackPlaceable::LaneOnSegment() const {
    if (m_lane != TrackPiece::Lane::Any) return m_lane;
    const float x = Owner().LocalPosition().x;
    // There is no tolerance: x = -0.1 gives Left just as -1.6 does, and only exactly 0 gives
    // Middle.
    return x < 0 ? TrackPiece::Lane::Left : x > 0 ? TrackPiece::Lane::Right : TrackPiece::Lane::Middle;
}

void TrackPlaceable::SetLaneLike(const TrackPlaceable& prototype) {
    m_lane = prototype.m_lane;
    // `Any` is resolved from this object's own x, not the prototype's, so the local position must
    // be set before the call.
    m_lane = LaneOnSegment();
}

// The offset is added to the current position, so a second call would lower the object again. At
// angle 0 it ends `hangDistance` straight below.
void TrackPlaceable::UpdateHangPosition(float hangDistance) {
    const glm::quat swing = FromEuler({0, 0, m_grapplexAngle});
    Owner().SetLocalPosition(Owner().LocalPosition() + swing * glm::vec3(0, -hangDistance, 0));
    Owner().SetLocalRotation(swing);
}

void TrackPlaceable::RotateIfNeeded() {
    using enum TrackObstacle::Type;
    const auto* obstacle = Get<TrackObstacle>();
    // An obstacle qualifies by its type alone; anything else needs a Dashpad or a BossMine.
    const bool liesOnGround =
        obstacle ? obstacle->m_type == Low || obstacle->m_type == Trap : Get<Dashpad>() || Get<BossMine>();
    if (!m_spline || !liesOnGround) return;
    const BaseSpline::SplinePosition place =
        m_spline->FindAdjacentPointOnSpline(Owner().Position(), Owner().Forward());
    if (!place.m_valid) return;
    glm::vec3 position;
    glm::quat rotation;
    BaseSpline::GetTransform(position, rotation, place, false);
    Owner().SetPose(position, rotation);
}

// The child loop relies on DestroyNow() shrinking the list at once; with a deferred destruction it
// would not end.
void TrackPlaceable::RemoveModel() {
    while (!Owner().Children().empty()) Object::DestroyNow(Owner().Children().back().get());
    for (Collider* collider : Owner().GetAll<Collider>()) Object::Destroy(collider);
    for (Body* body : Owner().GetAll<Body>()) Object::Destroy(body);
}

Routine TrackPlaceable::DelayedDestroy() {
    co_await NextFrame();
    Object::DestroyNow(&Owner());
}

} // namespace Zephrun
