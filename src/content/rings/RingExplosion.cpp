/*
 * Throws a burst of rings out of the runner when rings are lost. TriggerRingLoss takes a slot from
 * a fixed pool and fills it with rings that start at one point with random velocities. OnFrame
 * then moves the rings of each active slot and queues them in Render, until the slot's time runs
 * out.
 */
#include "content/rings/RingExplosion.h"

#include "content/rings/Render.h"
#include "platform/objects/Random.h"
#include "platform/objects/Time.h"
#include "profile/PlayerStats.h"
#include "profile/SpriteInventory.h"
#include "runner/character/Team.h"

namespace Zephrun {

DESCRIBE(RingExplosion, MonoSingleton<RingExplosion>, m_explosionRingCount, m_explosionPoolCount,
         m_resetTimeOut, m_minimumEjectionImpulse, m_maximumEjectionImpulse, m_forwardImpulseMultiplier)

void RingExplosion::OnCreate() {
    MonoSingleton::OnCreate();
    InitialiseExplosionPool();
}

void RingExplosion::InitialiseExplosionPool() {
    // At least one slot must exist, because FindFreeExplosion dereferences its result without a
    // check.
    m_explosions.resize(std::max(m_explosionPoolCount, 1));
    for (Explosion& explosion : m_explosions) explosion.m_ringList.reserve(std::max(m_explosionRingCount, 0));
}

void RingExplosion::TriggerRingLoss(int ringCount) {
    RingExplosion* self = Instance();
    if (self && Team::RunningCharacter()) self->TriggerExplosion(self->FindFreeExplosion(), ringCount);
}

// If all slots are busy, the burst that has run longest is taken over and its rings vanish.
RingExplosion::Explosion& RingExplosion::FindFreeExplosion() {
    const auto free = std::ranges::find(m_explosions, false, &Explosion::m_active);
    return free != m_explosions.end() ? *free
                                      : *std::ranges::max_element(m_explosions, {}, &Explosion::m_lifeTime);
}

// Needs a running character, which TriggerRingLoss checks. The list is cleared here too, because a
// slot that is taken over has not been shut down.
void RingExplosion::TriggerExplosion(Explosion& explosion, int ringCount) {
    explosion.m_lifeTime = 0;
    explosion.m_ringList.clear();
    explosion.m_active = true;
    const Character& character = *Team::RunningCharacter();
    const Object* skeleton = character.GetRingExplosionPosition();
    const Ring ring(Ring::Type::Gold, skeleton ? skeleton->Position() : character.CurrentPosition(),
                    {0, 1, 0}, glm::vec3(0));
    for (int i = 0; i < std::min(ringCount, m_explosionRingCount); ++i)
        explosion.m_ringList.push_back({GenerateVelocity(), ring});
    PlayerStats::IncreaseStatBy(PlayerStats::GenericStat::DroppedRings, 1);
}

glm::vec3 RingExplosion::GenerateVelocity() const {
    glm::vec3 velocity;
    for (int axis = 0; axis < 3; ++axis)
        velocity[axis] = Random::Range(m_minimumEjectionImpulse[axis], m_maximumEjectionImpulse[axis]);
    // Mirrors x and z half of the time. With a range from 1 to 3, the result lies between 1 and 3
    // or between -3 and -1, never near zero. The forward impulse is added afterwards, so it is not
    // mirrored.
    if (Random::Fraction() <= 0.5f) velocity.x = -velocity.x;
    if (Random::Fraction() <= 0.5f) velocity.z = -velocity.z;
    return velocity + CalculateForwardImpulse();
}

glm::vec3 RingExplosion::CalculateForwardImpulse() const {
    const TrackRunner* runner = Team::RunningCharacter()->TrackRunner();
    return runner ? runner->Forward() * runner->CurrentSpeed() * m_forwardImpulseMultiplier : glm::vec3(0);
}

void RingExplosion::OnFrame() {
    for (Explosion& explosion : m_explosions) {
        if (explosion.m_active) UpdateExplosion(explosion);
    }
}

void RingExplosion::UpdateExplosion(Explosion& explosion) {
    constexpr glm::vec3 gravity(0, -9.8f, 0);
    const float delta = Time::Delta();
    explosion.m_lifeTime += delta;
    if (explosion.m_lifeTime > m_resetTimeOut) return ShutdownExplosion(explosion);
    for (auto& [velocity, ring] : explosion.m_ringList) {
        // Velocity changes before position: a step of 0.02 seconds lowers the vertical speed by
        // 0.196, and the ring already moves at the new speed.
        velocity += gravity * delta;
        ring.SetPosition(ring.Position() + velocity * delta);
        Render::AddRing(ring);
    }
}

void RingExplosion::ShutdownExplosion(Explosion& explosion) {
    // Clearing keeps the reserved memory for the next burst.
    explosion.m_ringList.clear();
    explosion.m_active = false;
    SpriteInventory::SetEffectActive<BankDroppedRingsBehaviour>(false);
}

} // namespace Zephrun
