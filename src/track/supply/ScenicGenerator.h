#pragma once

#include "track/supply/ScenicSegment.h"

namespace Zephrun {

// Spawns the zone's scenery. The models of each type are used in shuffled order, and reshuffled when all have
// been used.
class ScenicGenerator : public Component {
    REFLECTED
public:
    // How many segments of the main track one piece of scenery covers.
    static constexpr int NumSegmentsStartScenicCovers = 6;
    static constexpr int NumSegmentsStraightScenicCovers = 4; // also turns and forks

    // Null until OnCreate has run.
    static ScenicGenerator* Instance();

    // Returns a visible instance, or null if the zone has no scenery of this type.
    ScenicSegment* GetNextScenicSegment(ScenicSegment::Type type);
    static void DespawnScenic(ScenicSegment& scenic);

    // Switches to a zone's models. Their pools must already exist.
    void SetZoneModels(const std::vector<Ref<ScenicSegment>>& scenics);
    void Unload();

protected:
    void OnCreate() override;

private:
    struct ShuffledModels {
        std::vector<Ref<ScenicSegment>> Models; // in order of use
        std::size_t Next = 0;
    };
    std::array<ShuffledModels, ScenicSegment::TypeCount> m_currentZoneAvailableSegments; // indexed by type
};

} // namespace Zephrun
