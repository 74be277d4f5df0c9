/*
 * Keeps an effect in place in the world while its parent moves. PlayingEffect or an attack on an
 * enemy stores the world position, and OnLate writes it back on the locked axes as long as a
 * system plays.
 */
#include "presentation/effects/ParticleMovementLimiter.h"

#include "content/placeables/Enemy.h"
#include "core/events/PQEventDispatch.h"

#include <algorithm>

namespace Zephrun {

DESCRIBE(ParticleMovementLimiter, Component, m_lockX, m_lockY, m_lockZ, m_snapToLastAttacked, PlayingEffect,
         OnActivatorDestroyed, Event_OnEnemyAttacked)

void ParticleMovementLimiter::OnPrepare() {
    // OnCreate calls this method as well, and a second pass would list each system twice.
    if (!m_particleSystems.empty()) return;
    for (auto* system : Owner().GetAllInSubtree<platform::ParticleSystem>(Object::Include::Inactive))
        m_particleSystems.push_back(system);
}

void ParticleMovementLimiter::OnCreate() {
    OnPrepare();
    m_cachedLocalPosition = Owner().LocalPosition();
    PQEventDispatch::RegisterInterest(EventNames::OnEnemyAttacked, this);
}

void ParticleMovementLimiter::OnDestroy() { PQEventDispatch::UnregisterAllInterests(this); }

bool ParticleMovementLimiter::IsParticlePlaying() const {
    return std::ranges::any_of(m_particleSystems, [](const Ref<platform::ParticleSystem>& system) {
        return system && system->IsPlaying();
    });
}

void ParticleMovementLimiter::PlayingEffect() {
    // This must come before the world position is read. Otherwise the place where the last effect
    // was held would become the new start.
    if (!m_snapToLastAttacked) Owner().SetLocalPosition(m_cachedLocalPosition);
    m_cachedWorldPosition = Owner().Position();
    m_isActive = true;
}

void ParticleMovementLimiter::OnActivatorDestroyed() { Object::Destroy(this); }

void ParticleMovementLimiter::Event_OnEnemyAttacked(Enemy& enemy) {
    if (!m_snapToLastAttacked) return;
    m_cachedWorldPosition = enemy.Owner().Position();
    Owner().SetPosition(m_cachedWorldPosition);
}

void ParticleMovementLimiter::OnLate() {
    if (IsParticlePlaying()) {
        const glm::bvec3 isLocked(m_lockX, m_lockY, m_lockZ);
        // A locked axis takes the stored value. With only z locked, (1, 0, 30) and a stored (0, 0,
        // 20) give (1, 0, 20).
        Owner().SetPosition(glm::mix(Owner().Position(), m_cachedWorldPosition, isLocked));
    } else if (!m_isActive) {
        // This applies only until the first effect. Later the object keeps the local position it
        // had when the effect ended.
        Owner().SetLocalPosition(m_cachedLocalPosition);
    }
}

} // namespace Zephrun
