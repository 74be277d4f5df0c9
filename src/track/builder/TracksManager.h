#pragma once

#include "shell/CharacterDefines.h"
#include "track/supply/ScenicGenerator.h"
#include "track/supply/TrackGenerator.h"

namespace Zephrun {

class Character;
class PlayerStateWriter;

// Builds the tracks ahead of the runner and despawns them behind it. It also moves the world back to the
// origin, changes the zone and keeps track of the run's difficulty.
class TracksManager : public Component {
    REFLECTED
public:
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

    // True between "StartRunning" and "EndRunning".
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

    // Whether a side track may begin at the segment being laid.
    // PENDING: TracksManager, GrapplexController. Both are always false: no side track is built.
    bool CanSpawnRail() const { return false; }
    bool CanSpawnGrapplex() const { return false; }
    // PENDING: TracksManager, GrapplexController. Must clear the place where the tether ride ends.
    void RemovePlaceablesNearEndOfGrapplex() {}

    // For automatic test runs: restarts the speed ladder some time after it reaches the top.
    bool m_debugAutoRunResetDiffAndAutoSelectChar = false;
    float m_minTimeBeforeJuntcions = 0; // seconds
    float m_maxTimeBeforeJuntcions = 0;

protected:
    void OnStart() override;
    void OnFrame() override;

private:
    friend class TrackDataCheck;

    void Event_InitialGameLoadComplete();
    void Event_StartRunning();
    void Event_EndRunning(PlayerStateWriter& writer, const std::string& reason);
    void Event_ChangeZone();

    // --- Building ---
    Routine SpawnTrack(bool blocking);
    Routine LayStart(bool blocking);
    Routine TopUp();
    Routine CreateSegments(int count, bool blocking);
    bool GeneratorsAreReady() const;
    TemplateSection* ChooseSectionAfterStart() const;
    void RequestResetRunning();
    Routine ChangeZonesIfNeededAndSpawnTrack();

    // --- While the character runs ---
    void UpdateSpeedAndDifficulty(const Character& character);
    void UpdateDespawning(const Character& character);
    bool CanDespawn(const Character& character) const;
    void ScheduleJunctionAndRails();
    void UpdateTimers(bool isInTunnel);
    void PrepareGenerationForGroundRails();

    // --- Zones and the origin ---
    Routine ChangeZone();
    bool IsSafeToPerformReset() const;
    void PerformResetToOrigin();

    // --- Scenery ---
    Routine TryBuildScenic(Ref<TemplateSection> section, bool blocking);
    int ScenicLength() const;

    // Set in the scene file. The first three lists are indexed by Track::Type.
    std::vector<Ref<Track>> m_tracks;
    std::vector<Ref<TrackGenerator>> m_trackGenerators;
    std::vector<int> m_numSegmentsVisible;
    Ref<ScenicGenerator> m_scenicGenerator;
    float m_segmentRatioToDespawnPrevious = 0;
    float m_minTimeBeforeGroundRails = 0;
    float m_maxTimeBeforeGroundRails = 0;
    float m_timeAfterMaxDifficultyBeforeReset = 0;
    glm::vec3 m_relativePointToSpawnRails{0, 25, 22.5f};
    Ref<TemplateSection> m_startSection;
    Ref<TemplateSection> m_tunnelSection;
    Ref<TemplateSection> m_FTUESection;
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
    double m_junctionsTimer = 0;
    double m_timeNextJunction = 0;
    double m_groundRailsTimer = 0;
    double m_timeNextGroundRails = 0;
    // PENDING: TracksManager, CharacterSwapController. GenerateTunnelExit and junction fields are missing.
    // PENDING: TracksManager, GrapplexController. The side tracks' fields are missing.
    bool m_isNextSectionGroundRails = false;
};

} // namespace Zephrun
