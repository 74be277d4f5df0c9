#include "track/supply/TrackResourcesManager.h"

#include "platform/data/Resources.h"
#include "platform/device/Quality.h"
#include "platform/objects/Engine.h"
#include "platform/objects/Random.h"
#include "platform/text/Format.h"
#include "platform/world/World.h"
#include "presentation/sound/MusicManager.h"
#include "presentation/world/GlobalBendShader.h"
#include "presentation/world/LightingManager.h"
#include "presentation/world/SkyboxController.h"
#include "presentation/world/ZoneLighting.h"
#include "shell/device/SupportedDevices.h"
#include "shell/device/SupportedFeatures.h"
#include "track/supply/MissingContent.h"
#include "track/supply/ScenicGenerator.h"
#include "track/supply/TrackResourcesZoneData.h"

namespace Zephrun {
namespace {

Ref<TrackResourcesManager> s_resourcesManager;

// --- Files ---

std::string_view ZoneVariant() {
    const SupportedDevices::Type device = SupportedDevices::getCurrentDeviceType();
    if (device == SupportedDevices::Type::iPhone4 || device == SupportedDevices::Type::AndroidUltraLo)
        return "_ultralow";
    return Quality::DetailLimit() > 1 ? "_low" : "";
}

std::string_view ScenicVariant() {
    if (SupportedFeatures::IsFeatureSupported(SupportedFeatures::FeatureType::HighEndScenics)) return "";
    return SupportedFeatures::IsFeatureSupported(SupportedFeatures::FeatureType::LowEndScenics) ? "_low"
                                                                                                : "_ultralow";
}

std::string_view TracksVariant() {
    return SupportedFeatures::IsFeatureSupported(SupportedFeatures::FeatureType::HighEndTrackPieces) ? ""
                                                                                                     : "_low";
}

// Falls back to the full variant if the reduced one does not exist.
Object* LoadVariant(const std::string& name, std::string_view variant) {
    const std::string path = "zones/" + name;
    Object* data = Resources::LoadObject(path + std::string(variant));
    return data || variant.empty() ? data : Resources::LoadObject(path);
}

Object* LoadCommonFile(const std::string& name, std::string_view variant) {
    Object* data = LoadVariant(name, variant);
    if (!data) ReportMissingContent("There is no zone data \"zones/" + name + "\"");
    return data;
}

// Loads the matching file of the first normal zone that has a non-empty one.
Object* LoadSubstitute(const std::string& ending, std::string_view variant) {
    for (const std::string& zone : TrackResourcesManager::s_normalZones) {
        Object* data = LoadVariant(zone + ending, variant);
        if (data && !data->Children().empty()) return data;
    }
    return nullptr;
}

void DestroyAndClear(Ref<Object>& data) {
    if (data) Object::DestroyNow(data.Get());
    data = nullptr;
}

} // namespace

DESCRIBE(TrackResourcesManager, Component, m_trackPools, m_objectPools, m_speedDescriptor)

const std::vector<std::string> TrackResourcesManager::s_normalZones{
    "Zone1", "Zone4", "Zone2", "Zone1", "Zone4_valentines", "Zone2"};

std::vector<std::string>& TrackResourcesManager::s_specialZones() {
    struct SpecialZones : std::vector<std::string> {};
    return Engine::State<SpecialZones>();
}

bool TrackResourcesManager::ZoneExists(const std::string& zone) {
    const auto exists = [&](const char* ending) { return Resources::FindFile("zones/" + zone + ending); };
    return exists("_data") && exists("_tracks_data") && exists("_scenic_data");
}

TrackResourcesManager* TrackResourcesManager::Instance() { return s_resourcesManager.Get(); }
bool TrackResourcesManager::IsLoaded() { return s_resourcesManager && s_resourcesManager->m_isLoaded; }
vxPrefabPool* TrackResourcesManager::TrackPools() { return s_resourcesManager->m_trackPools.Get(); }
vxPrefabPool* TrackResourcesManager::ObjectPools() { return s_resourcesManager->m_objectPools.Get(); }

void TrackResourcesManager::OnStart() {
    s_resourcesManager = this;
    m_segmentPool = m_trackPools->GetPool("PooledSegment");
    m_sectionPool = m_trackPools->GetPool("PooledSection");
    StartRoutine(LoadZone(Random::Range(0, static_cast<int>(s_normalZones.size())), s_normalZones));
}

SpeedDescriptor* TrackResourcesManager::GetSpeedDescriptor() const {
    return m_overridingSpeedDescriptor ? m_overridingSpeedDescriptor.Get() : m_speedDescriptor.Get();
}

// --- The list of zones ---

int TrackResourcesManager::GetNextZone() const {
    return (m_zoneIndex + 1) % static_cast<int>(m_currentZones.size());
}

bool TrackResourcesManager::RebaseZone(const std::vector<std::string>& zones) {
    const auto found = std::ranges::find(zones, CurrentZoneID());
    if (found == zones.end()) return false;
    m_zoneIndex = static_cast<int>(found - zones.begin());
    m_currentZones = zones;
    return true;
}

// --- Loading and unloading ---

Routine TrackResourcesManager::LoadCommonData() {
    Routine obstacles =
        AddModels(&TrackResourcesManager::m_allObstacles, LoadCommonFile("Common_data", {}), true);
    co_await obstacles;
    m_commonObstacles = m_allObstacles.size();
    Routine pieces = AddModels(&TrackResourcesManager::m_allPieces,
                               LoadCommonFile("Common_tracks_data", TracksVariant()), true);
    co_await pieces;
    m_commonPieces = m_allPieces.size();
}

void TrackResourcesManager::LoadZoneFiles() {
    std::string missingFiles;
    const auto load = [&](Ref<Object>& data, const std::string& ending, std::string_view variant) {
        data = LoadVariant(CurrentZoneID() + ending, variant);
        if (data && data->Children().empty()) DestroyAndClear(data);
        if (data) return;
        missingFiles += Format(" \"zones/{0}{1}\"", CurrentZoneID(), ending);
        data = LoadSubstitute(ending, variant);
    };
    load(m_zoneTrackData, "_tracks_data", TracksVariant());
    load(m_zoneData, "_data", ZoneVariant());
    load(m_scenicData, "_scenic_data", ScenicVariant());
    if (!missingFiles.empty())
        ReportMissingContent("Using another zone's data for these missing or empty files:" + missingFiles);
}

Routine TrackResourcesManager::LoadZone(int zoneIndex, std::vector<std::string> zones, bool blocking) {
    const bool isFirstZone = m_currentZones.empty();
    if (isFirstZone) {
        Routine common = LoadCommonData();
        co_await common;
    }
    m_currentZones = zones.empty() ? s_normalZones : zones;
    m_zoneIndex = std::clamp(zoneIndex, 0, static_cast<int>(m_currentZones.size()) - 1);
    if (zones.empty() || m_zoneIndex != zoneIndex)
        ReportMissingContent(Format("The list of zones has no entry {0}", zoneIndex));
    LoadZoneFiles();
    // Not before the new files are loaded, because the zones share most of their models.
    if (!isFirstZone) Resources::ReleaseUnused();
    if (!blocking) co_await NextFrame();

    Routine pieces = AddModels(&TrackResourcesManager::m_allPieces, m_zoneTrackData, blocking);
    co_await pieces;
    Routine obstacles = AddModels(&TrackResourcesManager::m_allObstacles, m_zoneData, blocking);
    co_await obstacles;
    Routine scenery = AddModels(&TrackResourcesManager::m_scenics, m_scenicData, blocking);
    co_await scenery;
    ExtendSceneryBounds();
    if (const auto* zone = m_zoneData ? m_zoneData->Get<TrackResourcesZoneData>() : nullptr)
        ApplyZoneSettings(*zone);
    if (ScenicGenerator* generator = ScenicGenerator::Instance()) generator->SetZoneModels(m_scenics);

    constexpr int maxFramesToWait = 10; // a pool that is not filled by then never will be
    for (int frame = 0; !m_objectPools->AreAllPrefabPoolsPrepared(); ++frame) {
        if (frame == maxFramesToWait) {
            ReportMissingContent("An object pool of the track has no template");
            break;
        }
        co_await NextFrame();
    }
    m_isLoaded = true;
}

void TrackResourcesManager::ApplyZoneSettings(const TrackResourcesZoneData& zone) {
    if (!zone.m_skyboxController || !zone.m_skyboxController->m_lowSkyboxMaterial) {
        ReportMissingContent("The zone \"" + CurrentZoneID() + "\" has no sky");
    } else if (SupportedFeatures::IsFeatureSupported(SupportedFeatures::FeatureType::SkyboxEnabled)) {
        m_skybox = &zone.m_skyboxController->Owner().Copy();
        m_skybox->SetName("Skybox");
    } else {
        World::SetSky(
            std::make_shared<const Material>(zone.m_skyboxController->m_lowSkyboxMaterial->MakeMaterial()));
    }
    m_zoneData->PrepareSubtree(); // builds the weather's models before the player sees the road again
    StartRoutine(SetZoneLighting(zone.m_zoneLighting));
    StartRoutine(SetZoneMusic(zone.m_normalClip));
    if (GlobalBendShader* bend = GlobalBendShader::Instance())
        bend->StopAndRegenerate(zone.m_bendAnimation.Get());
}

Routine TrackResourcesManager::SetZoneLighting(Ref<ZoneLighting> lighting) {
    while (!LightingManager::Instance()) co_await NextFrame();
    if (lighting) LightingManager::Instance()->LoadZoneLighting(*lighting);
}

Routine TrackResourcesManager::SetZoneMusic(std::shared_ptr<SoundClip> clip) {
    while (!MusicManager::Instance()) co_await NextFrame();
    MusicManager::Instance()->SetZoneClip(std::move(clip));
}

Routine TrackResourcesManager::UnLoadZone() {
    m_isLoaded = false;
    DeletePools(m_scenics, 0);
    DestroyAndClear(m_scenicData);
    co_await NextFrame();
    DeletePools(m_allObstacles, m_commonObstacles);
    co_await NextFrame();
    DeletePools(m_allPieces, m_commonPieces);
    DestroyAndClear(m_zoneTrackData);
    co_await NextFrame();
    DestroyAndClear(m_skybox);
    DestroyAndClear(m_zoneData);
    co_await NextFrame();
}

} // namespace Zephrun
