/*
 * Runs the rails and grapplex tracks that accompany the main track, from their start to their
 * removal. Their start and end are kept as main track segment numbers, with NoSegment for a track
 * that is not in use. A spring or power-up on the last main segment leads through BeginSideTrack,
 * which sets the plan that NeedsSegment and CheckSideTrackCompletion measure against.
 * DespawnSideTracks then takes segments away and frees the slot when none is left. The two tracks
 * must not overlap, so each start also checks the other track's range.
 */
#include "track/builder/TracksManager.h"

#include "content/placeables/Spring.h"
#include "platform/maths/Rotations.h"
#include "profile/SpriteInventory.h"
#include "runner/character/CharacterDefaultParameters.h"
#include "runner/character/Team.h"
#include "track/supply/TrackResourcesManager.h"

namespace Zephrun {
namespace {

bool RunsOn(const Character& character, Track::Type type) {
    return character.CurrentTrack() && character.CurrentTrack()->TrackType() == type;
}

// The runner has to be beyond the starting segment, not merely on it. A negative start counts as
// not passed.
bool HasPassedOnMainTrack(const Character& character, int start) {
    return RunsOn(character, Track::Type::Main) && start >= 0 &&
           start < character.CurrentSegment()->SegmentNumber();
}

float EndOf(const TrackSegment& segment) { return segment.EndPoint(TrackPiece::Lane::Middle).m_location.z; }

float EndOf(const Track& track) { return EndOf(*track.GetLastSegment()); }

// The end of a beam or of the high rails is in view until the camera has passed below it.
bool IsFirstSegmentInView(const Track& track, const Character& character) {
    // With the runner at z 100 on the main track, a first segment that ends beyond 88 is still
    // kept. A runner on another track gets false here, so the segment may go at once.
    constexpr float cameraDistance = 12;
    return RunsOn(character, Track::Type::Main) &&
           EndOf(*track.Segments().front()) > character.CurrentPosition().z - cameraDistance;
}

} // namespace

// The members of the result are references, so writing through even a const SideTrack changes the
// manager's own fields. The initializers must keep the order of the struct's members. A type other
// than Rails yields the grapplex fields.
TracksManager::SideTrack TracksManager::GetSideTrack(Track::Type type) {
    if (type == Track::Type::Rails) {
        return {*GetTrack(type),        m_railTrackStartAtMainTrackSegment,
                m_railTrackToSpawn,     m_railTrackAproxEndsAtMainTrackSegment,
                m_railTrackCompleted,   m_railsSafeLandingBefore,
                m_railsSafeLandingAfter};
    }
    return {*GetTrack(type),           m_grapplexTrackStartAtMainTrackSegment,
            m_grapplexTrackToSpawn,    m_grapplexTrackAproxEndAtMainTrackSegment,
            m_grapplexTrackCompleted,  m_grapplexSafeLandingBefore,
            m_grapplexSafeLandingAfter};
}

void TracksManager::ClearSideTrack(Track::Type type) {
    const SideTrack side = GetSideTrack(type);
    side.Track.Clear();
    // The planned length and the completed flag keep their old values until BeginSideTrack sets
    // them, so a start of NoSegment is what marks the track as unused.
    side.Start = side.End = NoSegment;
}

// --- Starting ---

bool TracksManager::CanSpawnRail() const {
    return CanSpawnSideTrack(m_railTrackStartAtMainTrackSegment, m_grapplexTrackStartAtMainTrackSegment,
                             m_grapplexTrackToSpawn);
}

bool TracksManager::CanSpawnGrapplex() const {
    // The ride could end on the fork.
    if (GetTrackGenerator(Track::Type::Main)->IsLayingJunction()) return false;
    return CanSpawnSideTrack(m_grapplexTrackStartAtMainTrackSegment, m_railTrackStartAtMainTrackSegment,
                             m_railTrackToSpawn);
}

bool TracksManager::CanSpawnSideTrack(int ownStart, int otherStart, int otherLength) const {
    if (m_hasSpawnedSpringOrGrapplexThisSegment || ownStart != NoSegment) return false;
    if (otherStart == NoSegment) return true;
    // The segment being assembled is not yet the last one.
    const TrackSegment* last = GetTrack(Track::Type::Main)->GetLastSegment();
    // With the other track starting at 40 and 10 long, its end is 50. A last segment of 49 means
    // that 50 is being assembled, which is refused; from a last segment of 50 on, a new track is
    // allowed.
    return last && otherStart + otherLength < last->SegmentNumber() + 1;
}

// Looks at the last main segment alone, so it has to run after that segment has been added. A
// spring or power-up whose track cannot start is switched off, because it would send the runner to
// a track that is not there.
void TracksManager::CheckForRailsAndGrapplexs() {
    const TrackSegment* last = GetTrack(Track::Type::Main)->GetLastSegment();
    if (!last) return;
    const int number = last->SegmentNumber();
    if (Spring* spring = last->GetSpringGoingOtherTrackInSegment(Track::Type::Rails)) {
        if (m_railTrackStartAtMainTrackSegment == NoSegment &&
            m_grapplexTrackAproxEndAtMainTrackSegment < number)
            SpawnRailTrack(*spring);
        else
            spring->Owner().SetActive(false);
    }
    if (PowerUp* powerUp = last->FindPowerupInSegment(PowerUp::Type::Grapplex)) {
        // A rails track that has just been started also ends beyond this segment.
        if (m_grapplexTrackStartAtMainTrackSegment == NoSegment &&
            m_railTrackAproxEndsAtMainTrackSegment < number)
            SpawnGrapplexTrack(number, {powerUp->Owner().Position(), powerUp->Owner().Rotation()});
        else
            powerUp->Owner().SetActive(false);
    }
}

void TracksManager::BeginSideTrack(Track::Type type, int start, int length,
                                   const LightweightTransform& pose) {
    const SideTrack side = GetSideTrack(type);
    side.Track.Clear();
    side.Start = start;
    side.ToSpawn = length;
    // The end is the first main segment number after the ride: a start of 51 and a length of 10
    // cover 51 to 60 and give 61.
    side.End = start + length;
    side.Completed = false;
    // The rotation about x is dropped, so the track does not inherit an upward or downward pitch
    // from the pose.
    const glm::vec3 angles = ToEuler(pose.m_orientation);
    LightweightTransform(pose.m_location, FromEuler({0, angles.y, angles.z})).ApplyTo(side.Track.Owner());
}

void TracksManager::SpawnRailTrack(const Spring& spring) {
    const int start = GetTrack(Track::Type::Main)->GetLastSegment()->SegmentNumber() + 1;
    BeginSideTrack(Track::Type::Rails, start, spring.NumSegmentsToSpawn(), spring.GetEndOfSpringBounce());
    TrackGenerator& generator = *GetTrackGenerator(Track::Type::Rails);
    if (TemplateSection* section = spring.SectionToSpawn())
        generator.SetGenerationToSpecific(*section, 1, true);
    else
        generator.StartNextSection();
}

void TracksManager::SpawnGrapplexTrack(int startSegment, LightweightTransform pose) {
    // A beam for this segment has already been started, and going on would clear it and begin
    // again.
    if (startSegment + 1 == m_grapplexTrackStartAtMainTrackSegment) return;
    const CharacterDefaultParameters* defaults = CharacterDefaultParameters::Instance();
    int length = (defaults ? defaults->m_grapplexControllerParameters : GrapplexControllerParameters())
                     .m_grapplexMinLength +
                 SpriteInventory::GetEquippedFactor(&GrapplexDurationBehaviour::GetExtraDuration, 0);
    pose.m_location.y += m_grapplexHeightAboveGround;
    if (const Character* character = Team::RunningCharacter()) {
        // Replaces the length computed above, which serves when there is no running character.
        length = character->CalcGrapplexTrackLength();
        // The beam begins where the runner will be after the launch and the pull.
        const float seconds = character->GrapplexLaunchTime() + character->GrapplexInitialPullTime();
        const float speed = TrackResourcesManager::Instance()->GetSpeedDescriptor()->GetSpeed();
        // The offset follows the main track's own direction. For example, 1.5 seconds at a speed
        // of 10 push the beam 15 forward.
        pose.m_location += GetTrackRotation(Track::Type::Main) * glm::vec3(0, 0, seconds * speed);
    }
    BeginSideTrack(Track::Type::Grapplex, startSegment + 1, length, pose);
    TrackGenerator& generator = *GetTrackGenerator(Track::Type::Grapplex);
    if (m_grapplexCount++ == 0)
        generator.Reset(m_areTracksOrdered[static_cast<std::size_t>(Track::Type::Grapplex)]);
    else
        generator.StartNextSection();
}

// Two limits apply: the planned length of the whole track and the number of segments standing at
// once. A long track therefore grows further as its first segments are despawned.
bool TracksManager::NeedsSegment(Track::Type type) {
    const SideTrack side = GetSideTrack(type);
    return side.Start >= 1 && side.Track.TrackLength() < side.ToSpawn &&
           std::ssize(side.Track.Segments()) < GetNumSegmentsVisibleForTrack(type);
}

// --- Keeping the landing safe ---

void TracksManager::CheckSideTrackCompletion(Track::Type type) {
    const SideTrack side = GetSideTrack(type);
    // The flag stays set once the planned length is reached, but the landing is cleared just while
    // the runner is on this track.
    if (side.Track.TrackLength() == side.ToSpawn) side.Completed = true;
    const Character* character = Team::RunningCharacter();
    if (!side.Completed || !character || !RunsOn(*character, type) || side.Track.Segments().empty()) return;
    // A long beam is not complete when the runner boards it, nor is the road below its end.
    if (type == Track::Type::Grapplex) RemovePlaceablesNearEndOfGrapplex();
    const Track& main = *GetTrack(Track::Type::Main);
    // Only the end's z matters, since the landing is on the main track and not at the height of
    // the side track.
    const glm::vec3 end(0, 0, EndOf(side.Track));
    main.BanishPlaceablesAround(*main.GetLastSegment(), end, side.SafeLandingAfter, true, false);
    main.BanishPlaceablesAround(*main.GetLastSegment(), end, side.SafeLandingBefore, false, true);
}

void TracksManager::RemovePlaceablesNearEndOfGrapplex() {
    const SideTrack side = GetSideTrack(Track::Type::Grapplex);
    // Before the last planned segment is laid, the end of the track is not the end of the ride,
    // and clearing there would empty the wrong stretch of road.
    if (side.Track.Segments().empty() || side.Track.TrackLength() != side.ToSpawn) return;
    const float end = EndOf(side.Track);
    for (const Ref<TrackSegment>& segment : GetTrack(Track::Type::Main)->Segments())
        segment->RemovePlaceables(end + side.SafeLandingBefore, end + side.SafeLandingAfter);
}

// Tells whether the main track has reached a place where a side track ends that the runner is
// riding or can still board. With a start of 51 and a length of 10, track lengths of 60, 61 and 62
// qualify, which leaves one segment of tolerance on both sides.
bool TracksManager::SetupSafeLandingZoneForGaps(Track::Type trackType) const {
    const Character* character = Team::RunningCharacter();
    if (trackType != Track::Type::Main || !character) return false;
    const int number = GetTrack(Track::Type::Main)->TrackLength();
    const auto endsHere = [number](int start, int length) {
        return start != NoSegment && std::abs(number - (start + length)) <= 1;
    };
    const TrackSegment* segment = character->CurrentSegment();
    // Without a current segment, the start counts as ahead. NoSegment needs no check here because
    // endsHere already rejects it.
    const auto isAhead = [segment](int start) { return !segment || start >= segment->SegmentNumber(); };

    // The jump has to count as well: the runner is not yet on the beam then, but may already have
    // passed its starting segment.
    const bool mayRideGrapplex = character->isOnGrapplex() ||
                                 character->MainTrackMovementController().IsJumpingToGrapplex() ||
                                 isAhead(m_grapplexTrackStartAtMainTrackSegment);
    const bool mayRideRails =
        RunsOn(*character, Track::Type::Rails) || isAhead(m_railTrackStartAtMainTrackSegment);
    return (mayRideGrapplex && endsHere(m_grapplexTrackStartAtMainTrackSegment, m_grapplexTrackToSpawn)) ||
           (mayRideRails && endsHere(m_railTrackStartAtMainTrackSegment, m_railTrackToSpawn));
}

// A runner who drops onto a fork misses its splitter, or lands in a lane that ends there. A junction that is
// due while the runner is on the beam does not wait, because it is skipped.
bool TracksManager::MustJunctionWaitForGrapplex() const {
    constexpr int landingSegments = 3;
    const Character* character = Team::RunningCharacter();
    // With a beam ending at 61, a junction waits until the main track is 64 long.
    return m_grapplexTrackStartAtMainTrackSegment != NoSegment && !(character && character->isOnGrapplex()) &&
           GetTrack(Track::Type::Main)->TrackLength() <
               m_grapplexTrackAproxEndAtMainTrackSegment + landingSegments;
}

Routine TracksManager::DeactivatePlaceablesOnMainTrack() {
    co_await Seconds(2);
    // Read after the delay, because the main track can gain and lose segments in the meantime. The
    // loop also stops at the end of a list shorter than the ride.
    const std::vector<Ref<TrackSegment>>& segments = GetTrack(Track::Type::Main)->Segments();
    for (int i = 0; i < m_grapplexTrackToSpawn + 2 && i < std::ssize(segments); ++i)
        segments[static_cast<std::size_t>(i)]->DeactivatePlaceables();
    // Rails that start before the beam ends are dropped: with a beam from 51 of length 10, a start
    // at 60 is cleared and one at 61 stays.
    if (m_railTrackStartAtMainTrackSegment >= 0 &&
        m_railTrackStartAtMainTrackSegment < m_grapplexTrackStartAtMainTrackSegment + m_grapplexTrackToSpawn)
        ClearSideTrack(Track::Type::Rails);
}

// --- Despawning ---

bool TracksManager::CanDespawnRails(const Character& character) const {
    return RunsOn(character, Track::Type::Rails) ||
           HasPassedOnMainTrack(character, m_railTrackStartAtMainTrackSegment);
}

bool TracksManager::CanDespawnGrapplex(const Character& character) const {
    return RunsOn(character, Track::Type::Grapplex) ||
           HasPassedOnMainTrack(character, m_grapplexTrackStartAtMainTrackSegment);
}

// Each call removes at most one segment from each side track. Once a track is empty, its start and
// end return to NoSegment, which lets CanSpawnSideTrack accept a new one.
void TracksManager::DespawnSideTracks(const Character& character) {
    const auto despawnFirstSegment = [&](Track::Type type) {
        const SideTrack side = GetSideTrack(type);
        if (side.Track.Segments().empty())
            side.Start = side.End = NoSegment;
        else if (!IsFirstSegmentInView(side.Track, character))
            GetTrackGenerator(type)->DespawnFirstSegment();
    };
    if (CanDespawnRails(character)) despawnFirstSegment(Track::Type::Rails);
    if (!CanDespawnGrapplex(character)) return;
    despawnFirstSegment(Track::Type::Grapplex);
    if (RunsOn(character, Track::Type::Main)) { // the runner has missed the beam or left it, so it ends here
        // Cutting the plan down to what is laid stops NeedsSegment from asking for more. With 30
        // planned and 12 laid, the plan becomes 12.
        m_grapplexTrackToSpawn =
            std::min(m_grapplexTrackToSpawn, GetTrack(Track::Type::Grapplex)->TrackLength());
        m_grapplexTrackCompleted = false;
    }
}

} // namespace Zephrun
