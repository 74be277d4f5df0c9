/*
 * Copies a template's objects onto a segment. The template object is dispatched to the handler for
 * its kind, which spawns a copy from the object pools, and FinishObject() then parents, places and
 * lists that copy. Springs, references and ring streaks are also given the segment's section.
 * Springs that lead to the rails depend on TracksManager's permission, and on Energy segments
 * objects are hung below the beam instead of taking the template's rotation.
 */
#include "track/segments/TrackSegment.h"

#include "content/placeables/Dashpad.h"
#include "content/placeables/Enemy.h"
#include "content/placeables/Hoop.h"
#include "content/placeables/Reference.h"
#include "content/placeables/Splitter.h"
#include "content/placeables/Spring.h"
#include "content/rings/LightWeightRingStreak.h"
#include "presentation/boss/BossMine.h"
#include "presentation/tutorial/OverlayTrigger.h"
#include "presentation/tutorial/RewindCheckpoint.h"
#include "presentation/tutorial/SlowdownCheckpoint.h"
#include "runner/character/CharacterDefaultParameters.h"
#include "runner/character/Team.h"
#include "track/builder/TracksManager.h"
#include "track/segments/Track.h"
#include "track/segments/TrackMovable.h"
#include "track/supply/TrackResourcesManager.h"

namespace Zephrun {
namespace {

// A spring that is not arcing gives false even if its target level matches.
bool LeadsTo(const Spring& spring, Track::Type track) {
    return spring.SpringType() == Spring::Type::Arcing && spring.TargetLevel() == track;
}

} // namespace

// Spawns a copy of the visited template object on a segment, with one handler per kind of object.
class TrackSegment::SpawnVisitor : public Visitor {
public:
    // The handlers capture `this`, so the visitor must stay at one address. They read m_segment
    // only when called, which lets one visitor serve all segments.
    SpawnVisitor() {
        AddVisitor<Spring>([this](Spring& prototype, Visitor&) {
            if (LeadsTo(prototype, Track::Type::Rails)) {
                // Without permission the spring is left out and nothing takes its place.
                if (!TracksManager::Instance()->CanSpawnRail()) return;
                TracksManager::Instance()->SetRailOrGrapplexHasSpawnedThisSegmentFlag();
            }
            SpawnInSection(prototype);
        });
        AddVisitor<Reference>([this](Reference& prototype, Visitor&) { SpawnInSection(prototype); });
        AddVisitor<LightWeightRingStreak>(
            [this](LightWeightRingStreak& prototype, Visitor&) { SpawnInSection(prototype); });
        AddVisitor<PowerUp>([this](PowerUp& prototype, Visitor&) {
            // Inactive ancestors are searched too, so a track that is not active yet is still
            // found. Without a track, the power-up is treated as not on the main one.
            const Track* track = m_segment->Owner().GetInAncestors<Track>(Object::Include::Inactive);
            const bool isMainTrack = track && track->TrackType() == Track::Type::Main;
            const PowerUp* powerUp = PowerUp::Spawn(prototype, Pools(), m_segment->Owner(), isMainTrack);
            if (powerUp && powerUp->PowerUpType() == PowerUp::Type::Grapplex)
                TracksManager::Instance()->SetRailOrGrapplexHasSpawnedThisSegmentFlag();
            m_segment->FinishObject(powerUp, prototype);
        });
        AddPlain<Dashpad, Hoop, Splitter, Enemy, BossMine, OverlayTrigger, RewindCheckpoint,
                 SlowdownCheckpoint>();
    }

    void PlaceObjectLike(Visitable& prototype, TrackSegment& segment) {
        m_segment = &segment;
        prototype.Accept(*this);
    }

private:
    static vxPrefabPool& Pools() { return *TrackResourcesManager::ObjectPools(); }

    // The fold registers one handler for each listed type. A new kind can join the list if its
    // static Spawn() takes the prototype, the pools and the parent object.
    template <class... T>
    void AddPlain() {
        (AddVisitor<T>([this](T& prototype, Visitor&) {
             m_segment->FinishObject(T::Spawn(prototype, Pools(), m_segment->Owner()), prototype);
         }),
         ...);
    }
    template <class T>
    void SpawnInSection(T& prototype) {
        // The segment must already belong to a section, because Section() is dereferenced here.
        m_segment->FinishObject(T::Spawn(prototype, Pools(), m_segment->Owner(), *m_segment->Section()),
                                prototype);
    }

    TrackSegment* m_segment = nullptr; // the target of the current visit
};

void TrackSegment::PlaceObjectLike(Object& prototype) {
    // Built on the first call and then reused; the target segment is replaced before each visit.
    static SpawnVisitor visitor;
    if (Visitable* visitable = Visitable::Find(prototype)) visitor.PlaceObjectLike(*visitable, *this);
}

void TrackSegment::FinishObject(const Component* spawned, const Component& prototypeComponent) {
    TrackObject* object = spawned ? spawned->Get<TrackObject>() : nullptr;
    const TrackObject* prototype = prototypeComponent.Get<TrackObject>();
    // Also covers a handler that spawned nothing.
    if (!object || !prototype) return;
    // Copied first, because HangBelowBeam() limits this angle and swings the object by it.
    object->m_grapplexAngle = prototype->m_grapplexAngle;
    m_objects.push_back(object);
    object->Owner().SetParent(&Owner(), Object::Keep::LocalPose);
    object->Owner().SetLocalPosition(prototype->Owner().LocalPosition());
    // The position must be set by now, since the hanging offset is added to it. Hanging also sets
    // the rotation, so the template's is used only on other segments.
    if (m_type == Type::Energy)
        HangBelowBeam(*object);
    else
        object->Owner().SetLocalRotation(prototype->Owner().LocalRotation());
    object->CopyMovability(prototype->Get<TrackMovable>());
    // Comes last because a lane of `Any` is resolved from the final x. An object at x = 0 that was
    // swung aside gets Left or Right; one that hangs straight gets Middle.
    object->SetLaneLike(*prototype);
}

Spring* TrackSegment::GetSpringGoingOtherTrackInSegment(Track::Type other) const {
    for (const Ref<TrackObject>& object : m_objects) {
        Spring* spring = object->Get<Spring>();
        if (spring && LeadsTo(*spring, other)) return spring;
    }
    return nullptr;
}

void TrackSegment::HangBelowBeam(TrackObject& object) {
    constexpr float belowHands = 0.75f;
    const CharacterDefaultParameters* defaults = CharacterDefaultParameters::Instance();
    // The distance comes from the running character if there is one, otherwise from the default
    // parameters, and failing those from a default-constructed set. A character's distance of 1.5
    // would put the object 1.5 + 0.75 = 2.25 from the beam.
    float distance = (defaults ? defaults->m_grapplexControllerParameters : GrapplexControllerParameters())
                         .m_grapplexHangingDistance;
    if (const Character* character = Team::RunningCharacter()) {
        const float maxAngle = character->GrapplexMaxAngle();
        // The angle is limited only when a character is running: with a maximum of 30, an angle of
        // 45 becomes 30. The maximum must not be negative, as std::clamp needs ordered bounds.
        object.m_grapplexAngle = std::clamp(object.m_grapplexAngle, -maxAngle, maxAngle);
        distance = character->GrapplexHangingDistance();
    }
    object.UpdateHangPosition(distance + belowHands);
}

} // namespace Zephrun
