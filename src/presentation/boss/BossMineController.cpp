#include "presentation/boss/BossMineController.h"

#include "content/placeables/ContactEffectSource.h"
#include "core/events/PQEventDispatch.h"
#include "core/geometry/Vector3Extensions.h"
#include "platform/maths/Rotations.h"
#include "platform/objects/Random.h"
#include "platform/objects/Time.h"
#include "platform/physics/Collider.h"
#include "presentation/boss/BossMovementController.h"
#include "presentation/boss/BossVorbekBehaviour.h"
#include "presentation/boss/BossVorbekEffectsController.h"
#include "presentation/boss/BossVorbekWeaponController.h"
#include "runner/character/Team.h"

#include <numbers>

namespace Zephrun {
namespace {

constexpr float standingStill = 0.001f;
// An object without any size has no inverse transform, which its children need.
constexpr float smallestScale = 0.01f;
// How long the effects of a mine last after it has vanished.
constexpr float expiryDuration = 3;
constexpr float explosionDuration = 5;
constexpr float shrinkDuration = 0.12f;

} // namespace

DESCRIBE(BossMineController, Component, m_collider, m_onCreate, m_onLower, m_onLand, m_onExpire, m_model,
         m_shadow, m_landingMark, ShadowZOffset, m_shadowScaleCurve, Event_ResetToOrigin)
DESCRIBE(BossInteractableMineController, BossMineController, m_returnSpeed, m_returnArcHeight,
         m_distanceFromBossToExplode, m_returnEffects, m_explosionEffects)
DESCRIBE(BossPermanentMineController, BossMineController)

void BossMineController::OnCreate() {
    DisableCollider();
    SetShadowEnabled(false);
    PQEventDispatch::RegisterInterest(EventNames::ResetToOrigin, this);
}

void BossMineController::EnableCollider() { m_collider->SetEnabled(true); }

void BossMineController::DisableCollider() { m_collider->SetEnabled(false); }

void BossMineController::SetShadowEnabled(bool enabled) {
    if (m_shadow) m_shadow->SetActive(enabled);
}

void BossMineController::HideLandingMark() {
    if (m_landingMark) m_landingMark->SetActive(false);
}

void BossMineController::OnHitCharacter() {
    Owner().SetActive(false);
    if (BossBehaviour) BossBehaviour->EffectsController()->TriggerPlayerTakesHit();
}

void BossMineController::Smash() {
    ContactEffectSource::PlayAll(Owner());
    Owner().SetActive(false);
}

void BossMineController::FizzleOut() {
    StopRoutines();
    DisableCollider();
    BossBehaviour->WeaponController()->DestroyMineController(*this, expiryDuration);
    TriggerEffects(m_onExpire);
    StartRoutine(ShrinkModel());
    StartRoutine(ShrinkShadowAndMark());
}

void BossMineController::Vanish(float seconds) {
    BossBehaviour->WeaponController()->DestroyMineController(*this, seconds);
    m_model->SetActive(false);
    SetShadowEnabled(false);
    HideLandingMark();
}

void BossMineController::Event_ResetToOrigin(const glm::mat4& resetTransform) {
    const glm::vec3 moved = Vector3Extensions::ExtractTranslationFromMatrix(resetTransform);
    Owner().SetLocalPosition(Owner().LocalPosition() + moved);
    MineDestination.m_location += moved;
}

// --- The flight ---

void BossMineController::StartFiring(Flight flight) {
    m_flight = std::move(flight);
    StartRoutine(Fly());
    StartRoutine(Spin());
}

Routine BossMineController::Fly() {
    const Ref<Character> character = Team::RunningCharacter();
    TriggerEffects(m_onCreate);
    Routine approach = FlyToStagingPoint(character);
    co_await approach;
    Routine staging = WaitAtStagingPoint(character);
    co_await staging;
    BossBehaviour->WeaponController()->RemoveFromStagingQueue(*this);
    Routine drop = Drop();
    co_await drop;
    Owner().SetPosition(MineDestination.m_location);
    TriggerEffects(m_onLand);
    EnableCollider();
}

Routine BossMineController::FlyToStagingPoint(Ref<Character> character) {
    const glm::vec3 source = SourceBoss->Position() + SourceBossOffset;
    m_stagingDistance =
        character->CurrentBaseSpeed() * m_flight.TimeToDodgeMine + character->CurrentPosition().z - source.z;
    m_currentQueueOffset = TargetQueueOffset();
    for (float progress = 0; progress <= 1;) {
        progress += Time::Delta() / m_flight.FiringDuration;
        const float covered = std::clamp(progress, 0.0f, 1.0f);
        const glm::vec3 start = glm::vec3(source.x, source.y, RunnerZ()) + m_currentQueueOffset;
        Owner().SetPosition(glm::mix(start, StagingPoint(), covered));
        Owner().SetLocalScale(glm::vec3(std::max(covered, smallestScale)));
        if (m_landingMark) PlaceOnRoad(*m_landingMark, ShadowZOffset);
        co_await NextFrame();
    }
}

Routine BossMineController::WaitAtStagingPoint(Ref<Character> character) {
    glm::vec3 queueVelocity(0);
    while (character) {
        m_currentQueueOffset = Vector3Extensions::SmoothDampIndependentAxis(
            m_currentQueueOffset, TargetQueueOffset(), queueVelocity,
            glm::vec3(m_flight.StagingQueueSmoothingTime));
        Owner().SetPosition(StagingPoint());
        if (m_landingMark) PlaceOnRoad(*m_landingMark, ShadowZOffset);
        if (character->CurrentActualSpeed() < standingStill) {
            FizzleOut(); // also stops Fly()
            co_return;
        }
        const float fallDistance = character->CurrentBaseSpeed() * m_flight.FallToGroundDuration;
        if (StagingPoint().z >= MineDestination.m_location.z - fallDistance) co_return;
        co_await NextFrame();
    }
}

Routine BossMineController::Drop() {
    TriggerEffects(m_onLower);
    SetShadowEnabled(true);
    const glm::vec3 shadowScale = m_shadow ? m_shadow->LocalScale() : glm::vec3(0);
    for (float progress = 0; progress <= 1;) {
        progress += Time::Delta() / m_flight.FallToGroundDuration;
        const glm::vec3 from = StagingPoint();
        const glm::vec3& to = MineDestination.m_location;
        glm::vec3 position = glm::mix(from, to, std::min(progress * progress, 1.0f));
        position.z = std::min(from.z, to.z);
        Owner().SetPosition(position);
        if (m_landingMark) PlaceOnRoad(*m_landingMark, ShadowZOffset);
        if (m_shadow) {
            m_shadow->SetLocalScale(shadowScale * m_shadowScaleCurve.At(std::min(progress, 1.0f)));
            PlaceOnRoad(*m_shadow, ShadowZOffset);
        }
        co_await NextFrame();
    }
    // Landing moves the mine once more, and its children with it, so they are placed again.
    Owner().SetPosition(MineDestination.m_location);
    if (m_landingMark) PlaceOnRoad(*m_landingMark, ShadowZOffset);
    if (m_shadow) PlaceOnRoad(*m_shadow, ShadowZOffset);
}

Routine BossMineController::Spin() {
    const glm::vec3 restingAngles = ToEuler(m_model->LocalRotation());
    const float blend = Random::Fraction();
    for (float progress = 0; progress <= 1;) {
        progress += Time::Delta() / m_flight.RotationTime;
        const float turned =
            std::lerp(m_flight.RotationCurve1.At(progress), m_flight.RotationCurve2.At(progress), blend);
        m_model->SetLocalRotation(
            FromEuler(glm::mix(m_flight.FiringRotations, restingAngles, std::clamp(turned, 0.0f, 1.0f))));
        co_await NextFrame();
    }
}

glm::vec3 BossMineController::StagingPoint() const {
    const glm::vec3& destination = MineDestination.m_location;
    return glm::vec3(destination.x, destination.y + m_flight.StagingHeight, RunnerZ() + m_stagingDistance) +
           m_currentQueueOffset;
}

glm::vec3 BossMineController::TargetQueueOffset() const {
    const int place = BossBehaviour->WeaponController()->GetPositionInStagingQueue(*this, Lane);
    return m_flight.StagingQueueOffset * static_cast<float>(place);
}

float BossMineController::RunnerZ() const {
    return BossBehaviour->MovementController()->VisibleRunnerPosition().z;
}

void BossMineController::PlaceOnRoad(Object& object, float height) const {
    object.SetPose(MineDestination.m_location + MineDestination.Up() * height, MineDestination.m_orientation);
}

Routine BossMineController::ShrinkModel() {
    const glm::vec3 scale = m_model->LocalScale();
    for (float size = 1; size > smallestScale; size -= Time::Delta() / shrinkDuration) {
        m_model->SetLocalScale(scale * size);
        co_await NextFrame();
    }
    m_model->SetActive(false);
}

// They stay on the road while the mine flies off.
Routine BossMineController::ShrinkShadowAndMark() {
    const glm::vec3 shadowScale = m_shadow ? m_shadow->LocalScale() : glm::vec3(0);
    for (float size = 1; size > smallestScale; size -= Time::Delta() / shrinkDuration) {
        if (m_shadow) m_shadow->SetLocalScale(shadowScale * size);
        if (m_shadow) PlaceOnRoad(*m_shadow, ShadowZOffset);
        if (m_landingMark) m_landingMark->SetLocalScale(glm::vec3(size));
        if (m_landingMark) PlaceOnRoad(*m_landingMark, ShadowZOffset);
        co_await NextFrame();
    }
    SetShadowEnabled(false);
    HideLandingMark();
}

// --- Sent back ---

// Two of the runner's colliders can touch the mine in the same step.
void BossInteractableMineController::OnAttackedByCharacter() {
    if (std::exchange(m_isReturning, true)) return;
    // The marker's segment may be despawned before the mine reaches the boss.
    BossBehaviour->WeaponController()->ReleaseMine(*this);
    TriggerEffects(m_returnEffects);
    StartRoutine(ReturnToBoss());
    StartRoutine(ShrinkShadowAndMark());
}

Routine BossInteractableMineController::ReturnToBoss() {
    DisableCollider();
    m_returnPosition = Owner().Position();
    const float wholeDistance = glm::distance(m_returnPosition, SourceBoss->Position());
    while (true) {
        const glm::vec3 toBoss = SourceBoss->Position() - m_returnPosition;
        const float step = m_returnSpeed * Time::Delta();
        const float left = std::max(glm::length(toBoss) - step, 0.0f);
        m_returnPosition =
            left > 0 ? m_returnPosition + glm::normalize(toBoss) * step : SourceBoss->Position();
        const float height =
            std::sin(std::numbers::pi_v<float> * std::min(left / wholeDistance, 1.0f)) * m_returnArcHeight;
        Owner().SetPosition(m_returnPosition + glm::vec3(0, height, 0));
        if (left < m_distanceFromBossToExplode) break;
        co_await NextFrame();
    }
    Vanish(explosionDuration);
    TriggerEffects(m_explosionEffects);
    SourceBoss->SendToAncestors("OnMineHit");
}

void BossInteractableMineController::Event_ResetToOrigin(const glm::mat4& resetTransform) {
    BossMineController::Event_ResetToOrigin(resetTransform);
    m_returnPosition += Vector3Extensions::ExtractTranslationFromMatrix(resetTransform);
}

} // namespace Zephrun
