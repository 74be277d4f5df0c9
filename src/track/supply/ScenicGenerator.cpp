/*
 * Hands out pooled scenery instances for the current zone, one shuffled list per scenery type.
 * SetZoneModels fills the lists. GetNextScenicSegment then walks through one of them, spawns a
 * copy from the chosen model's pool and makes it visible, and DespawnScenic hides it and gives it
 * back. The pools come from TrackResourcesManager.
 */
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
    ShuffledModels& shuffled = m_currentZoneAvailableSegments[static_cast<std::size_t>(type)];
    if (shuffled.Models.empty()) {
        ReportMissingContent("The zone has no scenery of the type " + std::string(EnumName(type)));
        return nullptr;
    }
    if (shuffled.Next == shuffled.Models.size()) {
        // Remembered before the shuffle, because the old order is lost afterwards. If the last
        // model was B and the new order is B, A, C, the rotation gives A, C, B. With a single
        // model the rotation changes nothing.
        const Ref<ScenicSegment> last = shuffled.Models.back();
        Utilities::Shuffle(shuffled.Models);
        // Avoids the same model twice in a row.
        if (shuffled.Models.front() == last)
            std::ranges::rotate(shuffled.Models, shuffled.Models.begin() + 1);
        shuffled.Next = 0;
    }
    // Next moves on even if the spawn yields nothing, so the following call tries another model.
    const Object* object =
        TrackResourcesManager::TrackPools()->Spawn(shuffled.Models[shuffled.Next++]->Pool());
    ScenicSegment* scenic = object ? object->Get<ScenicSegment>() : nullptr;
    if (scenic) scenic->ActivateScenic();
    return scenic;
}

void ScenicGenerator::DespawnScenic(ScenicSegment& scenic) {
    // A pooled object stays active, so its components must be switched off here or it would remain
    // visible.
    scenic.DeactivateScenic();
    TrackResourcesManager::TrackPools()->Despawn(&scenic.Owner());
}

void ScenicGenerator::SetZoneModels(const std::vector<Ref<ScenicSegment>>& scenics) {
    // Resets Next as well, so the new lists are read from their start.
    Unload();
    for (const Ref<ScenicSegment>& scenic : scenics) {
        m_currentZoneAvailableSegments[static_cast<std::size_t>(scenic->ScenicType())].Models.push_back(
            scenic);
    }
    for (ShuffledModels& shuffled : m_currentZoneAvailableSegments) Utilities::Shuffle(shuffled.Models);
}

void ScenicGenerator::Unload() {
    for (ShuffledModels& shuffled : m_currentZoneAvailableSegments) {
        shuffled.Models.clear();
        shuffled.Next = 0;
    }
}

} // namespace Zephrun
