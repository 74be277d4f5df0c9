#include "track/builder/TracksManager.h"

#include "content/scoring/Dashing.h"
#include "core/events/PQEventDispatch.h"
#include "platform/objects/Time.h"
#include "presentation/boss/BossLoader.h"
#include "presentation/tutorial/FTUEManager.h"
#include "runner/character/CharacterLoader.h"
#include "track/supply/TrackResourcesManager.h"

namespace Zephrun {

bool TracksManager::GeneratorsAreReady() const {
    return std::ranges::all_of(m_trackGenerators,
                               [](const auto& generator) { return generator->IsLoaded(); });
}

// Runs until ResetTrack() asks for a rebuild, which starts a new SpawnTrack routine.
Routine TracksManager::SpawnTrack(bool blocking) {
    co_await NextFrame();
    while (!GeneratorsAreReady() || !TrackResourcesManager::IsLoaded()) co_await NextFrame();
    for (std::size_t i = 0; i < m_trackGenerators.size(); ++i)
        m_trackGenerators[i]->Reset(m_areTracksOrdered[i]);
    m_spawning = true;
    Routine start = LayStart(blocking);
    co_await start;
    co_await NextFrame();
    m_isReadyForRun = true;

    while (m_spawning || m_loading) {
        if (m_resetToOriginPending && IsSafeToPerformReset()) {
            co_await EndOfFrame();
            PerformResetToOrigin();
        }
        // No segment is started while the game is frozen, because the team swap may then rebuild the end of
        // the track.
        if (!m_loading && Time::Delta() > 0) {
            m_generatingTrack = true;
            // The fork comes first: a top-up takes many frames, and a fast runner would leave the branch.
            Routine fork = HandleTunnelSpawning();
            co_await fork;
            Routine topUp = TopUp();
            co_await topUp;
            m_generatingTrack = false;
        }
        // Waits for a frame, not a physics step: the game may be frozen while a run is being prepared.
        co_await NextFrame();
    }
    RequestResetRunning();
}

Routine TracksManager::LayStart(bool blocking) {
    if (m_startSection && !GeneratingFromEditor()) {
        GetTrackGenerator(Track::Type::Main)->SetGenerationToSpecific(*m_startSection, 1, true);
        Routine start = CreateSegments(static_cast<int>(m_startSection->TemplateSegments().size()), blocking);
        co_await start;
    }
    if (TemplateSection* next = ChooseSectionAfterStart()) {
        GetTrackGenerator(Track::Type::Main)->SetGenerationToSpecific(*next, 1, true);
    }
    Routine rest = CreateSegments(GetNumSegmentsVisibleForTrack(Track::Type::Main) - 1, blocking);
    co_await rest;
}

TemplateSection* TracksManager::ChooseSectionAfterStart() const {
    if (GeneratingFromEditor()) return nullptr;
    if (FTUEManager::GameplayTutorialInProgress()) return m_FTUESection.Get();
    if (BossLoader::IsBossLoaded()) return FTUEManager::ShowBossTutorial() ? m_bossTutorial.Get() : nullptr;
    const CharacterDefines::Type character = CharacterLoader::PendingCharacter(1);
    return FTUEManager::ShowCharacterTutorial(character) ? FindTutorialSection(character) : nullptr;
}

TemplateSection* TracksManager::FindTutorialSection(CharacterDefines::Type character) const {
    const auto pair =
        std::ranges::find(m_characterTutorialPairs, character, &CharacterTutorialPair::m_character);
    return pair == m_characterTutorialPairs.end() ? nullptr : pair->m_tutorialSection.Get();
}

// Adds at most one segment to each track.
Routine TracksManager::TopUp() {
    static constexpr std::array sideTracks{Track::Type::Rails, Track::Type::Grapplex};
    const auto maxSegments = static_cast<std::size_t>(GetNumSegmentsVisibleForTrack(Track::Type::Main));
    if (GetTrack(Track::Type::Main)->Segments().size() <= maxSegments) {
        Routine segment = CreateNextSegment(Track::Type::Main, false);
        co_await segment;
        for (const Track::Type type : sideTracks) CheckSideTrackCompletion(type);
        if (Dashing::IsDashing()) GetTrack(Track::Type::Main)->HideObjectsWhenDashing(false);
    }
    for (const Track::Type type : sideTracks) {
        if (!NeedsSegment(type)) continue;
        Routine segment = CreateNextSegment(type, false);
        co_await segment;
    }
}

Routine TracksManager::CreateSegments(int count, bool blocking) {
    for (int i = 0; i < count; ++i) {
        Routine segment = CreateNextSegment(Track::Type::Main, blocking);
        co_await segment;
    }
}

Routine TracksManager::CreateNextSegment(Track::Type trackType, bool blocking) {
    const Ref<TrackGenerator> generator = GetTrackGenerator(trackType);
    const bool restrictGaps = SetupSafeLandingZoneForGaps(trackType);
    if (trackType == Track::Type::Main) PrepareNextMainSegment();
    Routine segment = generator->GenerateNextSegment(TrackPiece::Lane::Middle, restrictGaps, blocking);
    co_await segment;
    if (trackType == Track::Type::Main) {
        Routine scenery = TryBuildScenic(generator->LastSection(), blocking);
        co_await scenery;
        PQEventDispatch::GenerateEvent(EventNames::OnSegmentSpawned);
    } else if (trackType == Track::Type::Grapplex) {
        PQEventDispatch::GenerateEvent(EventNames::OnGrapplexSegmentSpawned);
    }
    m_hasSpawnedSpringOrGrapplexThisSegment = false;
}

void TracksManager::PrepareNextMainSegment() {
    CheckForRailsAndGrapplexs();
    if (!m_areTracksOrdered[static_cast<std::size_t>(Track::Type::Main)]) {
        if (m_isNextSectiontJunction) {
            if (!MustJunctionWaitForGrapplex()) PrepareGenerationForJunction();
        } else if (m_isNextSectionGroundRails) {
            PrepareGenerationForGroundRails();
        }
    }
    // Falls back to the start section, so that the track never ends.
    TrackGenerator& generator = *GetTrackGenerator(Track::Type::Main);
    if (!generator.HasSectionToLay() && m_startSection)
        generator.SetGenerationToSpecific(*m_startSection, 1, true);
}

// --- Rebuilding for a new run ---

void TracksManager::ResetTrack(int zoneIndex, const std::vector<std::string>& zones,
                               bool useStandardTemplates) {
    m_spawning = false;
    m_zoneIndexAfterReset = zoneIndex;
    m_zonesAfterReset = zones.empty() ? TrackResourcesManager::s_normalZones : zones;
    if (useStandardTemplates) GetTrackGenerator(Track::Type::Main)->UseStandardTemplates(true);
}

void TracksManager::SetOrderedGameplayForTrack(Track::Type type,
                                               const TrackGenerator::TemplateSectionList& sections,
                                               bool forceNow, bool resetToBeginning) {
    GetTrackGenerator(type)->SetGenerationToOrdered(sections, forceNow, resetToBeginning);
    m_areTracksOrdered[static_cast<std::size_t>(type)] = true;
}

void TracksManager::RequestResetRunning() {
    m_isReadyForRun = m_running = false;
    ResetJunctions();
    ClearSideTrack(Track::Type::Rails);
    ClearSideTrack(Track::Type::Grapplex);
    m_grapplexCount = 0;
    m_pendingDifficulty = 1;
    TrackGenerator::ChangeDifficulty(1);
    TrackResourcesManager::Instance()->GetSpeedDescriptor()->ResetProgress();
    m_maxDifficultyResetTimer = 0;
    for (const Ref<ScenicSegment>& scenic : m_scenicTrack) ScenicGenerator::DespawnScenic(*scenic);
    m_scenicTrack.clear();
    m_nextScenicNeededSegmentNumber = 0;
    for (std::size_t i = 0; i < m_trackGenerators.size(); ++i)
        m_trackGenerators[i]->Reset(m_areTracksOrdered[i]);
    StartRoutine(ChangeZonesIfNeededAndSpawnTrack());
}

Routine TracksManager::ChangeZonesIfNeededAndSpawnTrack() {
    const Ref<TrackResourcesManager> resources = TrackResourcesManager::Instance();
    if (!resources->RebaseZone(m_zonesAfterReset)) {
        Routine unloading = resources->UnLoadZone();
        co_await unloading;
        Routine loading = resources->LoadZone(m_zoneIndexAfterReset, m_zonesAfterReset);
        co_await loading;
    }
    PQEventDispatch::GenerateEvent(EventNames::ResetRunning);
    Routine building = SpawnTrack(true);
    co_await building;
}

} // namespace Zephrun
