#include "content/placeables/ContactEffect.h"

#include "core/events/PQEventDispatch.h"
#include "platform/objects/Time.h"
#include "platform/text/Format.h"
#include "runner/character/Team.h"
#include "track/supply/MissingContent.h"
#include "track/supply/TrackResourcesManager.h"

namespace Zephrun {

DESCRIBE(ContactEffect, Component, m_duration, m_forwardShare, m_sidewaysSpeed, m_copiedModel,
         m_tintedParticles, Event_ResetToOrigin)

// The pool calls this when it creates the effect. Subscribing at the first use could allocate during a run.
void ContactEffect::OnPrepare() { PQEventDispatch::RegisterInterest(EventNames::ResetToOrigin, this); }

ContactEffect* ContactEffect::Play(std::string_view pool, const Object& replaced) {
    vxPrefabPool* pools = TrackResourcesManager::ObjectPools();
    if (pool.empty() || !pools) return nullptr;
    const vxPrefabPool::PoolIdentifier identifier = pools->GetPool(pool);
    if (!identifier)
        ReportMissingContent(Format("There is no object pool \"{0}\"; its effect is left out", pool));
    const Object* object = pools->Spawn(identifier);
    ContactEffect* effect = object ? object->Get<ContactEffect>() : nullptr;
    if (effect) effect->Launch(replaced);
    return effect;
}

void ContactEffect::Launch(const Object& replaced) {
    Owner().SetPose(replaced.Position(), replaced.Rotation());
    m_timeLeft = m_duration;
    m_velocity = replaced.Right() * (replaced.LocalPosition().x < 0 ? -m_sidewaysSpeed : m_sidewaysSpeed);
    Character* character = Team::RunningCharacter();
    // After a fatal contact the camera stops, so the effect stays where it is.
    if (!character || character->MainTrackMovementController().IsDeathPending()) return;
    const TrackRunner* runner = character->TrackRunner();
    if (!runner) return;
    // An ability also strikes far ahead. There the effect stays in place, and the runner approaches it.
    constexpr float nearDistance = 3;
    constexpr float farDistance = 16;
    const float ahead = glm::dot(replaced.Position() - character->CurrentPosition(), runner->Forward());
    const float nearness = 1 - glm::smoothstep(nearDistance, farDistance, ahead);
    m_velocity += runner->Forward() * runner->CurrentModifiedSpeed() * m_forwardShare * nearness;
}

void ContactEffect::CopyLook(const Object& source) {
    const MeshRenderer* renderer = source.Get<MeshRenderer>();
    if (m_copiedModel && renderer) m_copiedModel->model = renderer->model;
    const ParticleSystem* particles = source.GetInSubtree<ParticleSystem>();
    if (!particles) return;
    for (const Ref<ParticleSystem>& tinted : m_tintedParticles) tinted->startColor = particles->startColor;
}

void ContactEffect::OnFrame() {
    Owner().SetPosition(Owner().Position() + m_velocity * Time::Delta());
    m_timeLeft -= Time::Delta();
    if (m_timeLeft <= 0) TrackResourcesManager::ObjectPools()->Despawn(&Owner());
}

void ContactEffect::Event_ResetToOrigin(const glm::mat4& resetTransform) {
    if (!Owner().IsActive()) return;
    LightweightTransform(resetTransform * Owner().ToWorld()).ApplyTo(Owner());
    m_velocity = glm::mat3(resetTransform) * m_velocity;
}

} // namespace Zephrun
