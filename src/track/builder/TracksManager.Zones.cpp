/*
 * Swaps the zone's resources while the tunnel hides the change, and moves the world back so that
 * the first main segment lies at the origin. ChangeZone strips everything but the tunnel, unloads,
 * loads the next zone and ends with the move. IsSafeToPerformReset lets a caller check first that
 * neither side track has segments and the runner is not in the middle of a jump, fall or lane
 * change.
 */
#include "track/builder/TracksManager.h"

#include "core/events/PQEventDispatch.h"
#include "platform/particles/ParticleSystem.h"
#include "runner/character/Team.h"
#include "track/supply/TrackResourcesManager.h"

namespace Zephrun {

// Ignored during another zone change or a rebuild, because the two loads would interfere.
void TracksManager::Event_ChangeZone() {
    if (m_isReadyForRun && !m_loading) StartRoutine(ChangeZone());
}

Routine TracksManager::ChangeZone() {
    // Set before the first wait and lowered at the very end, so that a second zone event in
    // between is ignored.
    m_loading = true;
    while (m_generatingTrack) co_await NextFrame();
    GetTrack(Track::Type::Main)->DespawnEverythingButTunnel();
    // The side tracks can hold obstacles from the zone's pools too.
    ClearSideTrack(Track::Type::Rails);
    ClearSideTrack(Track::Type::Grapplex);
    m_scenicTrack.clear();               // the instances are destroyed with their pools
    m_nextScenicNeededSegmentNumber = 0; // the first segment after the tunnel needs land
    m_scenicGenerator->Unload();
    const Ref<TrackResourcesManager> resources = TrackResourcesManager::Instance();
    Routine unloading = resources->UnLoadZone();
    co_await unloading;
    Routine loading = resources->LoadZone(resources->GetNextZone(), resources->CurrentZones(), false);
    co_await loading;
    co_await EndOfFrame();
    PerformResetToOrigin();
    m_loading = false;
}

// --- Moving the world back to the origin ---

bool TracksManager::IsSafeToPerformReset() const {
    const bool areSideTracksEmpty = GetTrack(Track::Type::Rails)->Segments().empty() &&
                                    GetTrack(Track::Type::Grapplex)->Segments().empty();
    const Character* character = Team::RunningCharacter();
    // Without a runner, empty side tracks are enough.
    if (!areSideTracksEmpty || !character) return areSideTracksEmpty;
    const MainTrackMovementController& movement = character->MainTrackMovementController();
    return !movement.IsSpringJumping() && !movement.IsFallingState() && !movement.IsJumpingToGrapplex() &&
           !(character->TrackRunner() && character->TrackRunner()->ChangingLanes());
}

void TracksManager::PerformResetToOrigin() {
    m_resetToOriginPending = false;
    const Track& main = *GetTrack(Track::Type::Main);
    if (main.Segments().empty()) return;
    // Computed once as a value before the loop, since moving the first segment changes its own
    // transform. Everything moves by the same matrix, so relative positions are kept.
    const glm::mat4 toOrigin = main.Segments().front()->Owner().ToLocal();
    const auto move = [&](const Component& component) {
        LightweightTransform(toOrigin * component.Owner().ToWorld()).ApplyTo(component.Owner());
    };
    for (const Ref<Track>& track : m_tracks) {
        for (const Ref<TrackSegment>& segment : track->Segments()) {
            move(*segment);
            // The end points do not follow the segment's transform by themselves and have to be
            // generated after the move.
            segment->GenerateEndPoints();
        }
        for (const Ref<TrackSection>& section : track->Sections()) move(*section);
    }
    for (const Ref<ScenicSegment>& scenic : m_scenicTrack) move(*scenic);
    ParticleSystem::MoveWorld(toOrigin);
    PQEventDispatch::GenerateEvent(EventNames::ResetToOrigin, toOrigin);
}

} // namespace Zephrun
