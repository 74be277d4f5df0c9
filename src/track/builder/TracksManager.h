#pragma once

#include "shell/CharacterDefines.h"
#include "track/supply/ScenicGenerator.h"
#include "track/supply/TrackGenerator.h"

namespace Zephrun {

class Character;
class PlayerStateWriter;
class Spring;

// Builds the tracks ahead of the runner and despawns them behind it. It also schedules the junctions, starts
// the side tracks, moves the world back to the origin, changes the zone and keeps track of the run's
// difficulty.
class TracksManager : public Component {
    REFLECTED
public:
    static constexpr int NoSegment = -1;
    static constexpr int MaxDifficultyLevel = 10;
    static constexpr float TrackLevelHeight = 2;

    struct CharacterTutorialPair {
        REFLECTED_RECORD
        CharacterDefines::Type m_character = CharacterDefines::Type::None;
        Ref<TemplateSection> m_tutorialSection;
    };

    // Set while designers try out their own sections. The start section is skipped, and the speed ladder can
    // be fixed at one level.
    static bool& GeneratingFromEditor();

    // Null until OnStart has run.
    static TracksManager* Instance();

    // True from "StartRunning" to "EndRunning", both of which it handles before most others. Outside of their
    // handlers, it is the same as GameFlow::RunInProgress.
    bool IsRunning() const { return m_running; }
    // True during a zone change. No segment is spawned or despawned meanwhile.
    bool IsLoading() const { return m_loading; }
    // True while a segment is being added to the tracks.
    bool IsGenerating() const { return m_generatingTrack; }
    // True once the first segments have been built.
    bool IsReadyForRun() const { return m_spawning && m_isReadyForRun; }

    Track* GetTrack(Track::Type type) const { return m_tracks[static_cast<std::size_t>(type)].Get(); }
    TrackGenerator* GetTrackGenerator(Track::Type type) const {
        return m_trackGenerators[static_cast<std::size_t>(type)].Get();
    }
    glm::quat GetTrackRotation(Track::Type type) const { return GetTrackGenerator(type)->Owner().Rotation(); }
    int GetNumSegmentsVisibleForTrack(Track::Type type) const {
        return m_numSegmentsVisible[static_cast<std::size_t>(type)];
    }
    // "Ahead" includes the segment itself, "behind" does not. Both return 0 for a segment of another track.
    int NumberOfSegmentsAheadOnMainTrack(const TrackSegment& segment) const;
    int NumberOfSegmentsBehindOnMainTrack(const TrackSegment& segment) const;
    // The offset from a spring to the start of the rails track that it leads to.
    const glm::vec3& GetRelativePointToSpawnRails() const { return m_relativePointToSpawnRails; }

    // The level of the run's speed ladder, counted from 1. The first is the level now; the second is the
    // expected level when the character reaches the next segment to be laid.
    int GetDifficultyAtCharacterPoint() const;
    int GetDifficultyAtNextNegmentGenerationPoint() const;
    // The seconds that the character needs to reach the end of the main track.
    float GuesstimateExtraProgressAtGenerationPoint() const;

    // Rebuilds the track for a new run. Keeps the loaded zone if `zones` contains it, and otherwise loads
    // `zones[zoneIndex]`. An empty list means the normal zones.
    void ResetTrack(int zoneIndex, const std::vector<std::string>& zones, bool useStandardTemplates);
    void SetOrderedGameplayForTrack(Track::Type type, const TrackGenerator::TemplateSectionList& sections,
                                    bool forceNow, bool resetToBeginning);

    // Ends the tunnel a few segments after `playerSegment`. The character's tutorial section follows if there
    // is one, and otherwise a tunnel exit.
    void GenerateTunnelExit(const TrackSegment& playerSegment, CharacterDefines::Type characterTutorial);

    // Whether a side track may begin at the segment being laid.
    bool CanSpawnRail() const;
    bool CanSpawnGrapplex() const;
    void SetRailOrGrapplexHasSpawnedThisSegmentFlag() { m_hasSpawnedSpringOrGrapplexThisSegment = true; }
    // Clears the place where the tether ride ends, if the grapplex track is already complete.
    void RemovePlaceablesNearEndOfGrapplex();
    // After a delay, hides everything on the main track below the grapplex track. The game does not use this.
    Routine DeactivatePlaceablesOnMainTrack();

    // For automatic test runs: restarts the speed ladder some time after it reaches the top.
    bool m_debugAutoRunResetDiffAndAutoSelectChar = false;
    float m_minTimeBeforeJuntcions = 0; // seconds
    float m_maxTimeBeforeJuntcions = 0;

protected:
    void OnCreate() override;
    void OnStart() override;
    void OnFrame() override;

private:
    void Event_InitialGameLoadComplete();
    void Event_StartRunning();
    void Event_EndRunning(PlayerStateWriter& writer, const std::string& reason);
    void Event_ChangeZone();

    // --- Building ---
    Routine SpawnTrack(bool blocking);
    Routine LayStart(bool blocking);
    Routine TopUp();
    Routine CreateSegments(int count, bool blocking);
    Routine CreateNextSegment(Track::Type trackType, bool blocking);
    void PrepareNextMainSegment();
    TemplateSection* FindTutorialSection(CharacterDefines::Type character) const;
    bool GeneratorsAreReady() const;
    TemplateSection* ChooseSectionAfterStart() const;
    void RequestResetRunning();
    Routine ChangeZonesIfNeededAndSpawnTrack();

    // --- While the character runs ---
    void UpdateSpeedAndDifficulty(const Character& character);
    void UpdateDespawning(const Character& character);
    bool CanDespawn(const Character& character) const;

    // --- Junctions, tunnels and ground rails ---
    void LoadTemplates();
    void ResetJunctions();
    void ScheduleJunction();
    void ScheduleGroundRails();
    void UpdateJunctionTimer(bool isInTunnel);
    void UpdateGroundRailsTimer(bool isInTunnel);
    void UpdateTunnelEnterAndExit(TrackSegment& segment);
    void UpdateCharacterSwap(const Character& character, bool isInTunnel);
    void PrepareGenerationForJunction();
    void PrepareGenerationForGroundRails();
    std::optional<std::size_t> SelectRandomJunctionIndex(bool forced);
    Routine HandleTunnelSpawning();
    Routine LayTunnel(TrackPiece::Lane branch);
    void RemoveSegmentsFromTrack(const TrackSegment& lastToKeep);

    // --- Side tracks ---
    // The fields of the rails or the grapplex track, for the rules that both share.
    struct SideTrack {
        Zephrun::Track& Track;
        int& Start;
        int& ToSpawn;
        int& End;
        bool& Completed;
        float SafeLandingBefore;
        float SafeLandingAfter;
    };
    SideTrack GetSideTrack(Track::Type type);
    void ClearSideTrack(Track::Type type);
    void BeginSideTrack(Track::Type type, int start, int length, const LightweightTransform& pose);
    bool CanSpawnSideTrack(int ownStart, int otherStart, int otherLength) const;
    void CheckForRailsAndGrapplexs();
    void SpawnRailTrack(const Spring& spring);
    void SpawnGrapplexTrack(int startSegment, LightweightTransform pose);
    bool NeedsSegment(Track::Type type);
    void CheckSideTrackCompletion(Track::Type type);
    bool SetupSafeLandingZoneForGaps(Track::Type trackType) const; // true if gaps must be restricted
    bool MustJunctionWaitForGrapplex() const;
    bool CanDespawnRails(const Character& character) const;
    bool CanDespawnGrapplex(const Character& character) const;
    void DespawnSideTracks(const Character& character);

    // --- Zones and the origin ---
    Routine ChangeZone();
    bool IsSafeToPerformReset() const;
    void PerformResetToOrigin();

    // --- Scenery ---
    Routine TryBuildScenic(Ref<TemplateSection> section, bool blocking);
    Routine BuildScenic(Ref<TrackSegment> lastSegment, Ref<TemplateSection> section, bool blocking);
    int ScenicLength() const;

    // Set in the scene file. The first three lists are indexed by Track::Type.
    std::vector<Ref<Track>> m_tracks;
    std::vector<Ref<TrackGenerator>> m_trackGenerators;
    std::vector<int> m_numSegmentsVisible;
    Ref<ScenicGenerator> m_scenicGenerator;
    float m_segmentRatioToDespawnPrevious = 0;
    float m_minTimeBeforeGroundRails = 0;
    float m_maxTimeBeforeGroundRails = 0;
    int m_maxJunctionsBeforeForceChangeZone = 0; // then the next fork has no way around the tunnel
    int m_numSegmentsVisibleInTunnel = 4;
    float m_timeAfterMaxDifficultyBeforeReset = 0;
    float m_grapplexHeightAboveGround = 30;
    // The stretch of the main track that is cleared around the end of a side track.
    float m_grapplexSafeLandingBefore = 15;
    float m_grapplexSafeLandingAfter = 45;
    float m_railsSafeLandingBefore = 15;
    float m_railsSafeLandingAfter = 45;
    glm::vec3 m_relativePointToSpawnRails{0, 25, 22.5f};
    Ref<TemplateSection> m_startSection;
    Ref<TemplateSection> m_tunnelSection;
    Ref<TemplateSection> m_FTUESection;
    Ref<TemplateSection> m_junctionFTUESection;
    Ref<TemplateSection> m_bossTutorial;
    std::vector<CharacterTutorialPair> m_characterTutorialPairs;

    std::array<bool, 3> m_areTracksOrdered{};
    std::vector<Ref<ScenicSegment>> m_scenicTrack; // oldest first
    int m_nextScenicNeededSegmentNumber = 0;

    bool m_running = false;
    bool m_loading = false;
    bool m_spawning = false; // true while SpawnTrack runs; clearing it triggers a rebuild
    bool m_isReadyForRun = false;
    bool m_generatingTrack = false;
    bool m_resetToOriginPending = false;
    int m_zoneIndexAfterReset = 0;
    std::vector<std::string> m_zonesAfterReset;

    float m_pendingDifficulty = 1;
    float m_maxDifficultyResetTimer = 0;

    TemplateGroups::TemplateSectionList m_forkSections;
    double m_junctionsTimer = 0;
    double m_timeNextJunction = 0;
    double m_groundRailsTimer = 0;
    double m_timeNextGroundRails = 0;
    int m_numJunctionsBeforeForcedChange = 0;
    int m_lastForkProcesedSegmentNumber = NoSegment;
    bool m_isNextJunctionForced = false;
    bool m_isNextSectiontJunction = false;
    bool m_isNextSectionTunnel = false;
    bool m_isNextSectionGroundRails = false;
    bool m_isCharacterSwapPending = false;
    bool m_previousSegmentWasTunnel = false;
    Ref<TrackSegment> m_previousSegment; // under the runner in the previous frame

    // A side track's start and end are numbers of main segments, or NoSegment while there is no such track.
    int m_railTrackStartAtMainTrackSegment = NoSegment;
    int m_railTrackAproxEndsAtMainTrackSegment = NoSegment;
    int m_railTrackToSpawn = 0;
    bool m_railTrackCompleted = false;
    int m_grapplexTrackStartAtMainTrackSegment = NoSegment;
    int m_grapplexTrackAproxEndAtMainTrackSegment = NoSegment;
    int m_grapplexTrackToSpawn = 0;
    bool m_grapplexTrackCompleted = false;
    int m_grapplexCount = 0; // in this run
    bool m_hasSpawnedSpringOrGrapplexThisSegment = false;
};

} // namespace Zephrun
