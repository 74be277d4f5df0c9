/*
 * Decides when the main track gets a fork, ground rails or a tunnel, and lays the tunnel once the
 * runner has chosen a branch. Two clocks, each with its own due time, raise request flags, and the
 * PrepareGeneration methods use up those flags and hand a section to the main generator. At a
 * fork, HandleTunnelSpawning cuts the track off behind it and LayTunnel builds on from there. The
 * tunnel flag then holds both kinds of request back until GenerateTunnelExit lowers it.
 */
#include "track/builder/TracksManager.h"

#include "core/events/PQEventDispatch.h"
#include "platform/objects/Random.h"
#include "platform/objects/Time.h"
#include "presentation/boss/BossLoader.h"
#include "presentation/tutorial/FTUEManager.h"
#include "profile/PlayerStats.h"
#include "runner/character/CharacterLoader.h"
#include "runner/character/Team.h"
#include "track/supply/MissingContent.h"

namespace Zephrun {
namespace {

// Returns `Middle` if the lane does not branch off at this kind of fork.
TrackPiece::Lane BranchOf(TrackSegment::Type fork, TrackPiece::Lane lane) {
    // On ForkRight the left lane runs straight on, so Left becomes Middle while Right stays Right.
    // ForkLeft mirrors this, and on a split fork both outer lanes keep their side.
    const bool goesStraight = (lane == TrackPiece::Lane::Left && fork == TrackSegment::Type::ForkRight) ||
                              (lane == TrackPiece::Lane::Right && fork == TrackSegment::Type::ForkLeft);
    return goesStraight ? TrackPiece::Lane::Middle : lane;
}

bool IsSplitFork(const Ref<TemplateSection>& section) {
    return section->ContainsJuntion() == TrackSegment::Type::ForkSplit;
}

} // namespace

void TracksManager::LoadTemplates() {
    m_forkSections = TemplateGroups::Load(TemplateGroups::Group::Junctions);
}

void TracksManager::ResetJunctions() {
    m_isNextJunctionForced = m_isNextSectiontJunction = m_isNextSectionTunnel = m_isNextSectionGroundRails =
        false;
    m_isCharacterSwapPending = m_previousSegmentWasTunnel = false;
    m_previousSegment = nullptr;
    m_numJunctionsBeforeForcedChange = 0;
    m_lastForkProcesedSegmentNumber = NoSegment;
    // The clocks must be zeroed before the two calls below, because due times are computed from
    // the current clock readings.
    m_junctionsTimer = m_groundRailsTimer = 0;
    ScheduleJunction();
    ScheduleGroundRails();
}

// --- Timers ---

void TracksManager::ScheduleJunction() {
    // The clock is not rewound; the due time moves ahead of it. With the clock at 40 and a draw of
    // 25, the next junction is due at 65.
    m_timeNextJunction = m_junctionsTimer + Random::Range(m_minTimeBeforeJuntcions, m_maxTimeBeforeJuntcions);
}

void TracksManager::ScheduleGroundRails() {
    m_timeNextGroundRails =
        m_groundRailsTimer + Random::Range(m_minTimeBeforeGroundRails, m_maxTimeBeforeGroundRails);
}

// In a tunnel the clock stands still and the due time is drawn anew on each call, so a full wait
// begins at the exit. A tutorial or a boss merely pauses the clock, and the remaining wait is
// kept.
void TracksManager::UpdateJunctionTimer(bool isInTunnel) {
    if (isInTunnel)
        ScheduleJunction();
    else if (!FTUEManager::GameplayTutorialInProgress() && !BossLoader::IsBossLoaded())
        m_junctionsTimer += Time::Delta();
    if (m_junctionsTimer < m_timeNextJunction || m_isNextSectionTunnel) return;

    // A single runner has nobody to swap with, so the world only moves to the origin.
    const CharacterLoader* loader = CharacterLoader::Instance();
    if (!loader || loader->LoadedTeamSize() == 1) {
        ScheduleJunction();
        ScheduleGroundRails();
        m_resetToOriginPending = true;
        return;
    }
    // The counter holds the non-split forks chosen since the last split fork or tunnel exit. With
    // a limit of 3, the junction after three such forks is forced to be a split fork.
    if (m_numJunctionsBeforeForcedChange >= m_maxJunctionsBeforeForceChangeZone) {
        m_isNextJunctionForced = true;
        m_numJunctionsBeforeForcedChange = 0;
    }
    m_isNextSectiontJunction = true;
}

// Ground rails give way to a pending junction or tunnel, but their due time stays passed, so the
// request is raised as soon as neither is pending. Unlike the junction clock, this one also runs
// during tutorials and boss fights.
void TracksManager::UpdateGroundRailsTimer(bool isInTunnel) {
    if (isInTunnel) {
        m_isNextSectionGroundRails = false;
        ScheduleGroundRails();
    } else {
        m_groundRailsTimer += Time::Delta();
    }
    if (m_groundRailsTimer >= m_timeNextGroundRails && !m_isNextSectionTunnel && !m_isNextSectiontJunction)
        m_isNextSectionGroundRails = true;
}

// --- Choosing the next section ---

void TracksManager::PrepareGenerationForJunction() {
    TrackGenerator& generator = *GetTrackGenerator(Track::Type::Main);
    // A new junction would replace the previous one at once, possibly before its fork.
    if (generator.IsLayingJunction()) return;
    // From here on the request is spent, even if no junction is laid because the pending team has
    // fewer than two members or the runner is on the grapplex.
    m_isNextSectiontJunction = false;
    ScheduleJunction();
    ScheduleGroundRails();
    m_resetToOriginPending = true;
    const Character* character = Team::RunningCharacter();
    if (CharacterLoader::PendingTeamSize() < 2 || (character && character->isOnGrapplex())) return;

    if (FTUEManager::ShowJunctionTutorial() && m_junctionFTUESection) {
        generator.SetGenerationToSpecific(*m_junctionFTUESection, 1, false);
    } else if (const auto index = SelectRandomJunctionIndex(m_isNextJunctionForced)) {
        generator.SetGenerationToSpecific(*m_forkSections[*index], 1, false);
    }
}

// Counts the candidates, draws one of them and walks to it, so that each has the same chance. With
// ForkLeft, ForkSplit, Fork3, ForkSplit, a forced pick and a draw of 1, the walk skips index 1 and
// stops at 3.
std::optional<std::size_t> TracksManager::SelectRandomJunctionIndex(bool forced) {
    const auto isCandidate = [forced](const auto& section) { return !forced || IsSplitFork(section); };
    const auto count = static_cast<int>(std::ranges::count_if(m_forkSections, isCandidate));
    if (count == 0) {
        ReportMissingContent(forced ? "There is no junction with a split fork" : "There is no junction");
        return std::nullopt;
    }
    std::size_t index = 0;
    // The walk has no end check of its own: it relies on the draw being below the count. Sections
    // that are no candidates do not use up a skip.
    for (int toSkip = Random::Range(0, count);; ++index) {
        if (isCandidate(m_forkSections[index]) && toSkip-- == 0) break;
    }
    // A split fork settles a pending forced change even when it came up in an unforced draw.
    if (IsSplitFork(m_forkSections[index])) {
        m_isNextJunctionForced = false;
        m_numJunctionsBeforeForcedChange = 0;
    } else {
        ++m_numJunctionsBeforeForcedChange;
    }
    return index;
}

// The next ground rails are scheduled together with the next junction.
void TracksManager::PrepareGenerationForGroundRails() {
    m_isNextSectionGroundRails = false;
    // The old due time has already passed and would raise the flag again on the next update.
    // Infinity prevents that until ScheduleGroundRails sets a new time.
    m_timeNextGroundRails = std::numeric_limits<double>::infinity();
    TrackGenerator& generator = *GetTrackGenerator(Track::Type::Main);
    if (!generator.IsLayingSpecificSection()) generator.GenerateGroundRails();
}

// --- Forks and tunnels ---

// The track continues straight ahead of a fork, until the runner is seen to have taken a side branch.
Routine TracksManager::HandleTunnelSpawning() {
    Character* character = Team::RunningCharacter();
    const TrackSegment* fork = character ? character->CurrentSegment() : nullptr;
    if (!fork || !fork->IsFork() || fork->SegmentNumber() == m_lastForkProcesedSegmentNumber ||
        !character->CurrentPiece() ||
        character->CurrentSegmentProgression() < m_segmentRatioToDespawnPrevious)
        co_return;
    // Recorded before anything is awaited, so that later calls on the same fork return early and
    // the junction is counted once.
    m_lastForkProcesedSegmentNumber = fork->SegmentNumber();
    PlayerStats::IncreaseStatBy(PlayerStats::GenericStat::Junctions, 1);

    const TrackPiece::Lane lane = *character->CurrentLane();
    const TrackPiece::Lane branch = BranchOf(fork->SegmentType(), lane);
    if (branch != TrackPiece::Lane::Middle) character->TrackRunner()->SetToMiddleLaneOnNextSegment(true);
    // The test takes the lane itself, not the branch: an outer lane that runs straight on can also
    // lead to a tunnel, which is then laid with Middle.
    if (lane == TrackPiece::Lane::Middle || !fork->GoingToTunnel(lane)) co_return;

    RemoveSegmentsFromTrack(*fork);
    Routine tunnel = LayTunnel(branch);
    co_await tunnel;
}

Routine TracksManager::LayTunnel(TrackPiece::Lane branch) {
    m_isNextSectionTunnel = m_isCharacterSwapPending = true;
    m_isNextSectionGroundRails = false;
    // A junction that became due on the fork would replace the tunnel.
    m_isNextSectiontJunction = false;
    ScheduleGroundRails();

    const Ref<TrackGenerator> generator = GetTrackGenerator(Track::Type::Main);
    generator->SetGenerationToSpecific(*m_tunnelSection, 0, true);
    Routine segment = generator->GenerateNextSegment(branch, false, true);
    co_await segment;
    // This has to follow the await, since the segments once laid beyond the fork are gone and the
    // runner needs a spline on the new one.
    Team::RunningCharacter()->TrackRunner()->FindNextSpline(*GetTrack(Track::Type::Main));
    PQEventDispatch::GenerateEvent(EventNames::StartBankRings);
}

void TracksManager::RemoveSegmentsFromTrack(const TrackSegment& lastToKeep) {
    Track& main = *GetTrack(Track::Type::Main);
    // Expects the segment to be on the main track. With the fork at index 2 of six segments, three
    // are kept and indexes 5, 4 and 3 go, last one first.
    const std::size_t keep = main.IndexOf(&lastToKeep) + 1;
    while (main.Segments().size() > keep)
        main.DespawnSegmentAtIndex(static_cast<int>(main.Segments().size()) - 1);
}

void TracksManager::GenerateTunnelExit(const TrackSegment& playerSegment,
                                       CharacterDefines::Type characterTutorial) {
    TrackGenerator& generator = *GetTrackGenerator(Track::Type::Main);
    if (TemplateSection* tutorial = FindTutorialSection(characterTutorial))
        generator.SetGenerationToSpecific(*tutorial, 1, false);
    else
        generator.GenerateTunnelExit();
    m_isNextSectionTunnel = false;
    m_numJunctionsBeforeForcedChange = 0;
    GetTrack(Track::Type::Main)->RemoveTunnelSegmentsUntil(m_numSegmentsVisibleInTunnel, playerSegment);
}

void TracksManager::UpdateTunnelEnterAndExit(TrackSegment& segment) {
    // The first segment seen after a reset has no predecessor, so it raises no event. After that,
    // events come just on a change between tunnel and open track, not between two tunnel segments.
    const bool hasMovedOn = m_previousSegment && m_previousSegment != &segment;
    m_previousSegment = &segment;
    const bool isInTunnel = segment.SegmentType() == TrackSegment::Type::Tunnel;
    if (!hasMovedOn || isInTunnel == m_previousSegmentWasTunnel) return;
    m_previousSegmentWasTunnel = isInTunnel;
    if (isInTunnel)
        PQEventDispatch::GenerateEvent(EventNames::EnterTunnel);
    else
        PQEventDispatch::GenerateEvent(EventNames::ExitTunnel);
}

// The swap waits until the runner is far enough into a tunnel segment. Lowering the flag limits it
// to one swap for each tunnel laid.
void TracksManager::UpdateCharacterSwap(const Character& character, bool isInTunnel) {
    if (!m_isCharacterSwapPending || !isInTunnel ||
        character.CurrentSegmentProgression() < m_segmentRatioToDespawnPrevious)
        return;
    m_isCharacterSwapPending = false;
    PQEventDispatch::GenerateEvent(EventNames::StartTeamSwap);
}

} // namespace Zephrun
