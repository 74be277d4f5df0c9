/*
 * Drives the track around the runner frame by frame. Events set the state: the end of the initial
 * load resets the speed ladder and starts SpawnTrack, and the start and end of a run switch
 * m_running, without which OnFrame does nothing. During a run, OnFrame first advances the ladder
 * and passes a changed difficulty to the generators, then handles tunnels, despawning, character
 * swaps and the junction and ground rail timers. Difficulty is judged at the end of the laid
 * track, because the runner reaches new segments only later.
 */
#include "track/builder/TracksManager.h"

#include "content/scoring/Dashing.h"
#include "core/components/GameObjectDestroyer.h"
#include "core/events/PQEventDispatch.h"
#include "platform/objects/Engine.h"
#include "platform/objects/Time.h"
#include "presentation/boss/BossLoader.h"
#include "presentation/tutorial/FTUEManager.h"
#include "runner/character/CharacterLoader.h"
#include "runner/character/Team.h"
#include "track/supply/TrackResourcesManager.h"

namespace Zephrun {
namespace {

Ref<TracksManager> s_tracksManager;

SpeedDescriptor& Ladder() { return *TrackResourcesManager::Instance()->GetSpeedDescriptor(); }

bool IsTutorialRun() {
    return FTUEManager::GameplayTutorialInProgress() ||
           (BossLoader::IsBossLoaded() && FTUEManager::ShowBossTutorial()) ||
           (CharacterLoader::PendingTeamSize() >= 2 && FTUEManager::ShowJunctionTutorial());
}

} // namespace

DESCRIBE_RECORD(TracksManager::CharacterTutorialPair, m_character, m_tutorialSection)
DESCRIBE(TracksManager, Component, m_debugAutoRunResetDiffAndAutoSelectChar, m_tracks, m_trackGenerators,
         m_numSegmentsVisible, m_scenicGenerator, m_segmentRatioToDespawnPrevious, m_minTimeBeforeJuntcions,
         m_maxTimeBeforeJuntcions, m_minTimeBeforeGroundRails, m_maxTimeBeforeGroundRails,
         m_maxJunctionsBeforeForceChangeZone, m_numSegmentsVisibleInTunnel,
         m_timeAfterMaxDifficultyBeforeReset, m_grapplexHeightAboveGround, m_grapplexSafeLandingBefore,
         m_grapplexSafeLandingAfter, m_railsSafeLandingBefore, m_railsSafeLandingAfter,
         m_relativePointToSpawnRails, m_startSection, m_tunnelSection, m_FTUESection, m_junctionFTUESection,
         m_bossTutorial, m_characterTutorialPairs, Event_InitialGameLoadComplete, Event_StartRunning,
         Event_EndRunning, Event_ChangeZone)

bool& TracksManager::GeneratingFromEditor() {
    struct EditorMode {
        bool IsEnabled = false;
    };
    return Engine::State<EditorMode>().IsEnabled;
}

TracksManager* TracksManager::Instance() { return s_tracksManager.Get(); }

void TracksManager::OnCreate() { LoadTemplates(); }

void TracksManager::OnStart() {
    s_tracksManager = this;
    PQEventDispatch::RegisterInterest(EventNames::InitialGameLoadComplete, this,
                                      PQEventDispatch::Priority::Highest);
    PQEventDispatch::RegisterInterest(EventNames::StartRunning, this, PQEventDispatch::Priority::Highest);
    PQEventDispatch::RegisterInterest(EventNames::EndRunning, this, PQEventDispatch::Priority::Highest);
    PQEventDispatch::RegisterInterest(EventNames::ChangeZone, this);
    ResetJunctions();
}

void TracksManager::Event_InitialGameLoadComplete() {
    m_isReadyForRun = false;
    Ladder().ResetProgress();
    StartRoutine(SpawnTrack(false));
    for (GameObjectDestroyer* gate : Owner().GetAllInSubtree<GameObjectDestroyer>(Object::Include::Inactive))
        gate->Evaluate();
}

void TracksManager::Event_StartRunning() {
    m_running = true;
    m_grapplexCount = 0;
}

void TracksManager::Event_EndRunning(PlayerStateWriter&, const std::string&) {
    m_running = false;
    // A move to the origin that is still waiting must not carry over into the next run.
    m_resetToOriginPending = false;
}

void TracksManager::OnFrame() {
    const Character* character = Team::RunningCharacter();
    if (!m_running || !character || character->MainTrackMovementController().IsDeadState()) return;
    // Comes before the check below because it copes with a missing segment or piece itself; the
    // updates after the check need both.
    UpdateSpeedAndDifficulty(*character);
    if (!character->CurrentSegment() || !character->CurrentPiece()) return;
    const bool isInTunnel = character->CurrentPiece()->PieceType() == TrackPiece::Type::Tunnel;
    UpdateTunnelEnterAndExit(*character->CurrentSegment());
    UpdateDespawning(*character);
    UpdateCharacterSwap(*character, isInTunnel);
    UpdateJunctionTimer(isInTunnel);
    UpdateGroundRailsTimer(isInTunnel);
}

int TracksManager::NumberOfSegmentsAheadOnMainTrack(const TrackSegment& segment) const {
    const Track& main = *GetTrack(Track::Type::Main);
    // IndexOf must give the list's size for a segment of another track, which makes this 0. With 6
    // segments and index 2, the result is 4.
    return static_cast<int>(main.Segments().size() - main.IndexOf(&segment));
}

int TracksManager::NumberOfSegmentsBehindOnMainTrack(const TrackSegment& segment) const {
    const Track& main = *GetTrack(Track::Type::Main);
    const std::size_t index = main.IndexOf(&segment);
    return index < main.Segments().size() ? static_cast<int>(index) : 0;
}

// --- Difficulty ---

int TracksManager::GetDifficultyAtCharacterPoint() const {
    float localProgress = 0;
    return Ladder().GetProgressLevel(localProgress) + 1;
}

int TracksManager::GetDifficultyAtNextNegmentGenerationPoint() const {
    float localProgress = 0;
    // Ladder progress counts seconds, so the estimated travel time can be added to it directly.
    return Ladder().GetProgressLevelWithExtraProgress(GuesstimateExtraProgressAtGenerationPoint(),
                                                      localProgress) +
           1;
}

float TracksManager::GuesstimateExtraProgressAtGenerationPoint() const {
    const TrackSegment* last = GetTrack(Track::Type::Main)->GetLastSegment();
    const Character* character = Team::RunningCharacter();
    const float speed = Ladder().GetSpeed();
    // Without a runner, a laid segment or any speed, the estimate is 0, and the difficulty ahead
    // equals the current one. Otherwise, 120 units to go at speed 12 give 10 seconds.
    if (!last || !character || speed == 0) return 0;
    return (last->EndPoint(TrackPiece::Lane::Middle).m_location.z - character->CurrentPosition().z) / speed;
}

void TracksManager::UpdateSpeedAndDifficulty(const Character& character) {
    const TrackSegment* segment = character.CurrentSegment();
    const TrackPiece* piece = character.CurrentPiece();
    // The ladder stands still in tunnels, on Energy segments, while dashing and in tutorials, and
    // also while the runner has no segment or piece.
    const bool climbs = segment && piece && piece->PieceType() != TrackPiece::Type::Tunnel &&
                        segment->SegmentType() != TrackSegment::Type::Energy && !Dashing::IsDashing() &&
                        !IsTutorialRun();
    if (climbs) Ladder().IncreaseProgress(Time::Delta());
    // Comes after the increase so that the fixed level wins in each frame. A negative override
    // means that there is none.
    if (GeneratingFromEditor() && Ladder().m_overrideLevel >= 0)
        Ladder().SetProgressToLevel(Ladder().m_overrideLevel, false);

    const auto difficulty = static_cast<float>(GetDifficultyAtNextNegmentGenerationPoint());
    const bool isAutoRunAtMaxLevel =
        m_debugAutoRunResetDiffAndAutoSelectChar && difficulty == MaxDifficultyLevel;
    // The generators are told only when the level changes. On an automatic run, the frame that
    // reaches level 10 also sets the timer. Later frames at that level count it down, and the
    // ladder restarts once it falls below 0.
    if (difficulty != m_pendingDifficulty) {
        m_pendingDifficulty = difficulty;
        TrackGenerator::ChangeDifficulty(difficulty);
        if (isAutoRunAtMaxLevel) m_maxDifficultyResetTimer = m_timeAfterMaxDifficultyBeforeReset;
    } else if (isAutoRunAtMaxLevel) {
        m_maxDifficultyResetTimer -= Time::Delta();
        if (m_maxDifficultyResetTimer < 0) Ladder().ResetProgress();
    }
}

// --- Despawning behind the runner ---

void TracksManager::UpdateDespawning(const Character& character) {
    const bool canDespawn = CanDespawn(character);
    const bool hasLeftSideTrack = character.CurrentTrack()->TrackType() == Track::Type::Main;
    // While the runner is on the main track, side tracks are considered for removal in each frame
    // outside a zone change, even if the main track cannot lose a segment yet.
    if (canDespawn || (hasLeftSideTrack && !m_loading)) DespawnSideTracks(character);
    if (canDespawn) GetTrackGenerator(Track::Type::Main)->DespawnFirstSegment();
}

bool TracksManager::CanDespawn(const Character& character) const {
    const std::vector<Ref<TrackSegment>>& segments = character.CurrentTrack()->Segments();
    const TrackSegment* current = character.CurrentSegment();
    // The segment under the runner must stay, so the first one is a candidate only once the runner
    // has moved past it.
    if (m_loading || segments.size() < 2 || segments[0] == current) return false;
    // The tutorial can rewind the runner, so it keeps one more segment.
    if (FTUEManager::GameplayTutorialInProgress()) return segments[1] != current;
    // With a ratio of 0.25, the segment behind stays until a quarter of the current one is
    // covered.
    return character.CurrentSegmentProgression() >= m_segmentRatioToDespawnPrevious;
}

} // namespace Zephrun
