#include "track/supply/ScenicGenerator.h"

#include "core/objects/Utilities.h"
#include "platform/objects/Engine.h"
#include "track/supply/MissingContent.h"
#include "track/supply/TrackResourcesManager.h"

namespace Zephrun {
namespace {

Ref<ScenicGenerator> s_scenicGenerator;

} // namespace

DESCRIBE(ScenicGenerator, Component)

ScenicGenerator* ScenicGenerator::Instance() { return s_scenicGenerator.Get(); }

void ScenicGenerator::OnCreate() { s_scenicGenerator = this; }

ScenicSegment* ScenicGenerator::GetNextScenicSegment(ScenicSegment::Type type) {
    Supply& supply = m_currentZoneAvailableSegments[static_cast<std::size_t>(type)];
    if (supply.Models.empty()) {
        ReportMissingContent("The zone has no scenery of the kind " + std::string(EnumName(type)));
        return nullptr;
    }
    if (supply.Next == supply.Models.size()) {
        const Ref<ScenicSegment> last = supply.Models.back();
        Utilities::Shuffle(supply.Models);
        // Avoids the same model twice in a row.
        if (supply.Models.front() == last) std::ranges::rotate(supply.Models, supply.Models.begin() + 1);
        supply.Next = 0;
    }
    const Object* object = TrackResourcesManager::TrackPools()->Spawn(supply.Models[supply.Next++]->Pool());
    ScenicSegment* scenic = object ? object->Get<ScenicSegment>() : nullptr;
    if (scenic) scenic->ActivateScenic();
    return scenic;
}

void ScenicGenerator::DespawnScenic(ScenicSegment& scenic) {
    scenic.DeactivateScenic();
    TrackResourcesManager::TrackPools()->Despawn(&scenic.Owner());
}

void ScenicGenerator::TakeZone(const std::vector<Ref<ScenicSegment>>& scenics) {
    Unload();
    for (const Ref<ScenicSegment>& scenic : scenics) {
        m_currentZoneAvailableSegments[static_cast<std::size_t>(scenic->ScenicType())].Models.push_back(
            scenic);
    }
    for (Supply& supply : m_currentZoneAvailableSegments) Utilities::Shuffle(supply.Models);
}

void ScenicGenerator::Unload() {
    for (Supply& supply : m_currentZoneAvailableSegments) {
        supply.Models.clear();
        supply.Next = 0;
    }
}

} // namespace Zephrun
