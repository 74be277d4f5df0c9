#pragma once

#include "track/supply/ScenicSegment.h"

namespace Zephrun {

// Hands out the zone's scenery: each kind in a shuffled order, and anew when all of it has come.
class ScenicGenerator : public Component {
    REFLECTED
public:
    // None before its creation.
    static ScenicGenerator* Instance();

    // Switched on; none when the zone has nothing of the kind.
    ScenicSegment* GetNextScenicSegment(ScenicSegment::Type type);
    static void DespawnScenic(ScenicSegment& scenic);

    // For a zone whose scenery has its pools.
    void TakeZone(const std::vector<Ref<ScenicSegment>>& scenics);
    void Unload();

protected:
    void OnCreate() override;

private:
    struct Supply {
        std::vector<Ref<ScenicSegment>> Models; // in the order in which they come
        std::size_t Next = 0;
    };
    std::array<Supply, ScenicSegment::TypeCount> m_currentZoneAvailableSegments; // by type
};

} // namespace Zephrun
