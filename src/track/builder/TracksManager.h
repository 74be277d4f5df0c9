#pragma once

#include "shell/CharacterDefines.h"
#include "track/supply/ScenicGenerator.h"
#include "track/supply/TrackGenerator.h"

namespace Zephrun {

class Character;
class PlayerStateWriter;

// Builds the tracks ahead of the runner and clears them behind it, moves the world back to the origin,
// changes the zone, and knows how hard the run has become.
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

    // Designers try their own sections: there is no start section, and the ladder may be held at a level.
    static inline bool GeneratingFromEditor = false;

    // None before its start.
    static TracksManager* Instance();

    // Between "StartRunning" and "EndRunning".
    bool IsRunning() const { return m_running; }
    // The zone changes: nothing is laid or cleared away.
    bool IsLoading() const { return m_loading; }
    // The tracks are being topped up.
    bool IsGenerating() const { return m_generatingTrack; }
    // The start of the track stands.
    bool IsReadyForRun() const { return m_spawning && m_isReadyForRun; }

    Track* GetTrack(Track::Type type) const { return m_tracks[static_cast<std::size_t>(type)].Get(); }
    TrackGenerator* GetTrackGenerator(Track::Type type) const {
        return m_trackGenerators[static_cast<std::size_t>(type)].Get();
    }
    glm::quat GetTrackRotation(Track::Type type) const { return GetTrackGenerator(type)->Owner().Rotation(); }
    int GetNumSegmentsVisibleForTrack(Track::Type type) const {
        return m_numSegmentsVisible[static_cast<std::size_t>(type)];
    }
    // With the segment itself, and without it; 0 for one of another track.
    int NumberOfSegmentsAheadOnMainTrack(const TrackSegment& segment) const;
    int NumberOfSegmentsBehindOnMainTrack(const TrackSegment& segment) const;
    // From a spring to where the rails begin that it leads to.
    const glm::vec3& GetRelativePointToSpawnRails() const { return m_relativePointToSpawnRails; }

    // From 1 on: the level of the run's speed ladder where the character is, and where the next segment will
    // be when the character comes to it.
    int GetDifficultyAtCharacterPoint() const;
    int GetDifficultyAtNextNegmentGenerationPoint() const;
    // The seconds that the character needs to the end of the main track.
    float GuesstimateExtraProgressAtGenerationPoint() const;

    // Builds the track anew for a run, in the zone that is there or, when the list does not have it, in the
    // given one. No list: the ordinary zones.
    void ResetTrack(int zoneIndex, const std::vector<std::string>& zones, bool useStandardTemplates);
    void SetOrderedGameplayForTrack(Track::Type type, const TrackGenerator::TemplateSectionList& sections,
                                    bool forceNow, bool resetToBeginning);

    // Whether a side track may begin at the segment being laid.
    // PENDING: TracksManager, Spring, GrapplexController. Both are always false: no side track is built.
    bool CanSpawnRail() const { return false; }
    bool CanSpawnGrapplex() const { return false; }

    // An automatic test run climbs the ladder again and again.
    bool m_debugAutoRunResetDiffAndAutoSelectChar = false;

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
    void DrawDueTimes();
    void UpdateTimers(bool isInTunnel);
    void PrepareGenerationForGroundRails();

    // --- Zones and the origin ---
    Routine ChangeZone();
    bool IsSafeToPerformReset() const;
    void PerformResetToOrigin();

    // --- Scenery ---
    Routine TryBuildScenic(Ref<TemplateSection> section, bool blocking);
    int ScenicLength() const;

    // Authored. The lists hold one entry for each type of track.
    std::vector<Ref<Track>> m_tracks;
    std::vector<Ref<TrackGenerator>> m_trackGenerators;
    std::vector<int> m_numSegmentsVisible;
    Ref<ScenicGenerator> m_scenicGenerator;
    float m_segmentRatioToDespawnPrevious = 0;
    float m_minTimeBeforeJuntcions = 0; // seconds
    float m_maxTimeBeforeJuntcions = 0;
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
    std::vector<Ref<ScenicSegment>> m_scenicTrack; // the oldest first
    int m_nextScenicNeededSegmentNumber = 0;

    bool m_running = false;
    bool m_loading = false;
    bool m_spawning = false; // the track is being built; cleared to have it built anew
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
    // PENDING: TracksManager, CharacterSwapController. The junctions' fields and
    // GenerateTunnelExit are missing.
    // PENDING: TracksManager, Spring, GrapplexController. The side tracks' fields and landing
    // zones are missing.
    bool m_isNextSectionGroundRails = false;
};

} // namespace Zephrun
