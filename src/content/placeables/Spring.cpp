/*
 * Spawns springs, links directional ones to their targets and carries an object to such a target.
 * A spawned spring takes over its template's settings and joins a shared list, through which FixUp
 * replaces the template target by its spawned copy. BounceObject sets the direction of a carry,
 * OnFrame advances it, and Despawn ends it and takes the spring off the list.
 */
#include "content/placeables/Spring.h"

#include "content/placeables/UsedAnimation.h"
#include "shell/time/TimeDelta.h"
#include "track/builder/TracksManager.h"
#include "track/segments/TemplateSection.h"

DESCRIBE_ENUM(Zephrun::Spring::Type, Arcing, Directional)

namespace Zephrun {
namespace {

struct SpringRegistry {
    SpringRegistry() { s_springList.reserve(10); }
    std::vector<Ref<Spring>> s_springList;
};

std::vector<Ref<Spring>>& LiveSprings() { return Engine::State<SpringRegistry>().s_springList; }

} // namespace

DESCRIBE(Spring, Component, m_type, m_directionalTarget, m_targetLevel, m_numSegmentsToSpawn,
         m_sectionToSpawn, m_travelPattern, m_railsSign)

Spring* Spring::Spawn(const Spring& source, vxPrefabPool& pools, Object& parent, TrackSection& section) {
    Spring* spring = s_springPool.Spawn(pools, parent, source, section);
    if (!spring) return nullptr;
    spring->CopySettings(source);
    spring->m_trackObject = spring->Get<TrackObject>();
    if (spring->m_railsSign) spring->m_railsSign->SetActive(source.m_targetLevel == Track::Type::Rails);
    LiveSprings().push_back(spring);
    return spring;
}

void Spring::CopySettings(const Spring& source) {
    // The copied fields include the sign, which in the source belongs to the template. It is put
    // back so that Spawn switches the sign of this instance.
    const Ref<Object> ownSign = m_railsSign;
    s_class.CopyFields(&source, this);
    m_railsSign = ownSign;
}

void Spring::Despawn(Spring& spring, vxPrefabPool&) {
    spring.Reset();
    std::erase(LiveSprings(), Ref(&spring));
}

void Spring::FixUp(const std::vector<Ref<TrackObject>>& trackObjects) {
    for (const Ref<Spring>& spring : LiveSprings()) {
        if (!spring || spring->m_type != Type::Directional) continue;
        // A target that is not among these objects leaves the spring unfixed, so a later call
        // tries again.
        if (spring->m_trackObject && !spring->m_trackObject->FixedUp()) spring->FindTargetAmong(trackObjects);
    }
}

void Spring::FindTargetAmong(const std::vector<Ref<TrackObject>>& trackObjects) {
    for (const Ref<TrackObject>& candidate : trackObjects) {
        // The same template can be spawned in several sections, so the copy has to be in the
        // spring's own one.
        if (candidate->Section() != m_trackObject->Section()) continue;
        if (!m_directionalTarget || candidate->Source() != m_directionalTarget.Get()) continue;
        m_directionalTarget = &candidate->Owner();
        m_trackObject->SetFixedUp(true);
    }
}

TemplateSection* Spring::SectionToSpawn() const { return m_sectionToSpawn.Get(); }

LightweightTransform Spring::GetEndOfSpringBounce() const {
    const glm::vec3& toRails = TracksManager::Instance()->GetRelativePointToSpawnRails();
    return {{0, toRails.y, toRails.z + Owner().Position().z}, Owner().Rotation()};
}

void Spring::PlayReaction() { PlayUsedAnimation(Owner()); }

void Spring::BounceObject(Object& bouncedObject) {
    if (m_type != Type::Directional || !m_directionalTarget) return;
    const glm::vec3 toTarget = m_directionalTarget->Position() - bouncedObject.Position();
    m_directionalBounceTime = 0;
    m_directionalBounceTarget = &bouncedObject;
    // An object already at the target gets a zero direction, as normalizing would divide by zero.
    // OnFrame then reports its arrival.
    m_directionalBounceDirection = glm::length(toTarget) > 0 ? glm::normalize(toTarget) : glm::vec3(0);
}

void Spring::OnFrame() {
    if (m_type != Type::Directional || !m_directionalBounceTarget || !m_directionalTarget) return;
    // Without game time the object cannot get closer, which would count as its arrival.
    if (TimeDelta::Delta() == 0) return;

    Object& carried = *m_directionalBounceTarget;
    m_directionalBounceTime += TimeDelta::Independent();
    const float step = m_travelPattern.At(m_directionalBounceTime) * TimeDelta::Delta();
    const glm::vec3 next = carried.Position() + m_directionalBounceDirection * step;
    const glm::vec3 target = m_directionalTarget->Position();
    // A step that brings the object no closer ends the carry, without snapping it to the target.
    // With 1 unit left, a step of 1.5 still moves it, to 0.5 beyond. A step of 3 would leave it 2
    // away, so it stays and the message goes out.
    if (glm::distance(next, target) < glm::distance(carried.Position(), target))
        return carried.SetPosition(next);
    carried.Send("DirectionalSpringTraversalFinished");
    Reset();
}

} // namespace Zephrun
