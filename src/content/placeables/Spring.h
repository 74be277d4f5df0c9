#pragma once

#include "content/placeables/PlaceablePool.h"
#include "core/objects/Visitable.h"
#include "platform/maths/Curve.h"
#include "track/segments/Track.h"

namespace Zephrun {

class TemplateSection;

// Launches the runner, along the same track or onto another one. A directional spring can also carry an
// object in a straight line to its target.
class Spring : public Component, public Visitable {
    REFLECTED
public:
    enum class Type { Arcing = 0, Directional = 1 };

    static Spring* Spawn(const Spring& source, vxPrefabPool& pools, Object& parent, TrackSection& section);
    // Points the directional springs at the spawned copies of their targets, if these are among the objects
    // of a new segment.
    static void FixUp(const std::vector<Ref<TrackObject>>& trackObjects);
    // Unregisters the spring. The caller returns it to its pool.
    static void Despawn(Spring& spring, vxPrefabPool& pools);

    // Starts to carry the object, which receives the message "DirectionalSpringTraversalFinished" on arrival.
    // An arcing spring does nothing.
    void BounceObject(Object& bouncedObject);
    // Stops carrying, without the message.
    void Reset() { m_directionalBounceTarget = nullptr; }
    // Called on the runner's contact. It only animates the spring.
    void PlayReaction();
    // Where the rails that this spring leads to begin.
    LightweightTransform GetEndOfSpringBounce() const;

    Type SpringType() const { return m_type; }
    Track::Type TargetLevel() const { return m_targetLevel; }
    int NumSegmentsToSpawn() const { return m_numSegmentsToSpawn; }
    TemplateSection* SectionToSpawn() const;

    void Accept(Visitor& visitor) override { visitor.Visit(*this); }

    Type m_type = Type::Directional;
    Track::Type m_targetLevel = Track::Type::Main;

protected:
    void OnFrame() override;

private:
    void CopySettings(const Spring& source);
    void FindTargetAmong(const std::vector<Ref<TrackObject>>& trackObjects);

    static inline PlaceablePool s_springPool{"Spring"};

    Ref<Object> m_directionalTarget; // a template object until FixUp has found its copy
    // The side track that is laid for a jump to the rails.
    int m_numSegmentsToSpawn = 1;
    Ref<TemplateSection> m_sectionToSpawn;
    Curve m_travelPattern; // the speed of a carry over time

    Ref<Object> m_railsSign; // shown on a spring that leads to the high rails
    Ref<TrackObject> m_trackObject;
    Ref<Object> m_directionalBounceTarget; // the object being carried
    float m_directionalBounceTime = 0;
    glm::vec3 m_directionalBounceDirection{0};
};

} // namespace Zephrun
