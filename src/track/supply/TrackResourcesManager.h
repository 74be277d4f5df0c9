#pragma once

#include "core/motion/SpeedDescriptor.h"
#include "core/pooling/vxPrefabPool.h"
#include "track/segments/TrackObstacle.h"
#include "track/supply/ScenicSegment.h"

namespace platform {
class SoundClip;
}

namespace Zephrun {

class TrackResourcesZoneData;
class ZoneLighting;

// Keeps one zone and the common assets loaded, with a pool for every model. A zone is three files under
// "zones/", each loaded in the variant that suits the device. NAME_tracks_data holds its pieces,
// NAME_scenic_data its scenery, and NAME_data its obstacles, sky, lighting, music and bend.
class TrackResourcesManager : public Component {
    REFLECTED
public:
    // The zones of a normal run, in order.
    static const std::vector<std::string> s_normalZones;
    // The zones of the current event. Empty until an event has been played.
    static std::vector<std::string>& s_specialZones();
    // True if all three files of the zone exist. The name may come from outside.
    static bool ZoneExists(const std::string& zone);

    // Null until OnStart has run.
    static TrackResourcesManager* Instance();
    // True when a zone is loaded and the pools are ready.
    static bool IsLoaded();
    // The pools of pieces, obstacles, scenery, segments and sections.
    static vxPrefabPool* TrackPools();
    // The pools of the objects that the runner collects, uses or fights.
    static vxPrefabPool* ObjectPools();

    Object& SpawnSegment() { return *m_trackPools->Spawn(m_segmentPool); }
    Object& SpawnSection() { return *m_trackPools->Spawn(m_sectionPool); }

    // A missing zone file is replaced by that of a normal zone. Unless `blocking`, the work is spread over
    // about half a second of frames.
    Routine LoadZone(int zoneIndex, std::vector<std::string> zones, bool blocking = true);
    Routine UnLoadZone();
    int GetNextZone() const;
    // Switches to another zone list, at the first entry that names the loaded zone. Returns false if there is
    // no such entry.
    bool RebaseZone(const std::vector<std::string>& zones);
    int CurrentZoneIndex() const { return m_zoneIndex; }
    const std::string& CurrentZoneID() const { return m_currentZones[static_cast<std::size_t>(m_zoneIndex)]; }
    const std::vector<std::string>& CurrentZones() const { return m_currentZones; }

    // The models to choose from. The common ones come first.
    const std::vector<Ref<TrackPiece>>& Pieces() const { return m_allPieces; }
    const std::vector<Ref<TrackObstacle>>& Obstacles() const { return m_allObstacles; }

    // The run's speed ladder, or the boss's while one overrides it.
    SpeedDescriptor* GetSpeedDescriptor() const;
    void OverrideSpeedDescriptor(SpeedDescriptor* speedDescriptor) {
        m_overridingSpeedDescriptor = speedDescriptor;
    }
    void ClearOverrideSpeedDescriptor() { m_overridingSpeedDescriptor = nullptr; }

protected:
    void OnStart() override;

private:
    Routine LoadCommonData();
    void LoadZoneFiles();
    void ApplyZoneSettings(const TrackResourcesZoneData& zone);
    Routine SetZoneLighting(Ref<ZoneLighting> lighting);
    Routine SetZoneMusic(std::shared_ptr<SoundClip> clip);

    void ExtendSceneryBounds() const;
    // Appends the models of a zone file, in its colours, and creates their pools.
    template <class Model>
    Routine AddModels(std::vector<Ref<Model>> TrackResourcesManager::*models, Ref<Object> data,
                      bool blocking);
    // Removes the models from index `from` to the end.
    template <class Model>
    void DeletePools(std::vector<Ref<Model>>& models, std::size_t from);

    Ref<vxPrefabPool> m_trackPools;
    Ref<vxPrefabPool> m_objectPools;
    Ref<SpeedDescriptor> m_speedDescriptor;
    Ref<SpeedDescriptor> m_overridingSpeedDescriptor;
    vxPrefabPool::PoolIdentifier m_segmentPool;
    vxPrefabPool::PoolIdentifier m_sectionPool;

    int m_zoneIndex = 0;
    std::vector<std::string> m_currentZones;
    bool m_isLoaded = false;
    // The root objects of the loaded files. They own the models in the lists below.
    Ref<Object> m_zoneData;
    Ref<Object> m_zoneTrackData;
    Ref<Object> m_scenicData;
    std::vector<Ref<TrackPiece>> m_allPieces;
    std::vector<Ref<TrackObstacle>> m_allObstacles;
    std::vector<Ref<ScenicSegment>> m_scenics;
    std::size_t m_commonPieces = 0;
    std::size_t m_commonObstacles = 0;
    Ref<Object> m_skybox;
};

} // namespace Zephrun
