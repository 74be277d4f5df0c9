#pragma once

#include "core/motion/SpeedDescriptor.h"
#include "core/pooling/vxPrefabPool.h"
#include "track/segments/TrackObstacle.h"
#include "track/supply/ScenicSegment.h"

namespace Zephrun {

class TrackResourcesZoneData;

// Keeps one zone loaded, beside what all zones share, and a pool for every model in it. A zone is three files
// under "zones/", in the variant that suits the device. NAME_tracks_data holds its pieces, NAME_scenic_data
// its scenery and NAME_data its obstacles, sky, lighting, music and bend.
class TrackResourcesManager : public Component {
    REFLECTED
public:
    // What ordinary runs go through.
    static const std::vector<std::string> s_normalZones;
    // Those of the event that is run; empty until there has been one.
    static inline std::vector<std::string> s_specialZones;

    // None before its start.
    static TrackResourcesManager* Instance();
    // A zone is there, and the pools are prepared.
    static bool IsLoaded();
    // Pieces, obstacles, scenery, segments and sections.
    static vxPrefabPool* TrackPools();
    // What the runner collects, uses or fights.
    static vxPrefabPool* ObjectPools();

    Object& SpawnSegment() { return *m_trackPools->Spawn(m_segmentPool); }
    Object& SpawnSection() { return *m_trackPools->Spawn(m_sectionPool); }

    // A zone that lacks a file gets that of an ordinary zone.
    Routine LoadZone(int zoneIndex, std::vector<std::string> zones);
    Routine UnLoadZone();
    int GetNextZone() const;
    // Goes on in another list from where that has the loaded zone first. False when it does not have it.
    bool RebaseZone(const std::vector<std::string>& zones);
    int CurrentZoneIndex() const { return m_zoneIndex; }
    const std::string& CurrentZoneID() const { return m_currentZones[static_cast<std::size_t>(m_zoneIndex)]; }
    const std::vector<std::string>& CurrentZones() const { return m_currentZones; }

    // The models to choose from, those that all zones share first.
    const std::vector<Ref<TrackPiece>>& Pieces() const { return m_allPieces; }
    const std::vector<Ref<TrackObstacle>>& Obstacles() const { return m_allObstacles; }

    // The run's speed ladder: a boss's as long as there is one.
    SpeedDescriptor* GetSpeedDescriptor() const;
    void OverrideSpeedDescriptor(SpeedDescriptor* speedDescriptor) {
        m_overridingSpeedDescriptor = speedDescriptor;
    }
    void ClearOverrideSpeedDescriptor() { m_overridingSpeedDescriptor = nullptr; }

protected:
    void OnStart() override;

private:
    friend class TrackDataCheck;

    void LoadCommonData();
    void LoadZoneFiles();
    void PresentZone(const TrackResourcesZoneData& zone);

    // For the models of a list from the first new one on.
    template <class Model>
    void CreatePools(const std::vector<Ref<Model>>& models, std::size_t from);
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
    // The loaded files, whose models the lists hold.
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
