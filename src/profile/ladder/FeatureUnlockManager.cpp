/*
 * Answers which feature opens at which level by searching the configured list for the first entry
 * with a matching field. Whether a feature is open is decided by the state of its tutorial phase,
 * while the overload that takes a level and a name merely compares levels. Unlocking activates the
 * phase through the caller's writer and so becomes part of the caller's transaction.
 */
#include "profile/ladder/FeatureUnlockManager.h"

#include "platform/drawing/pictures/Picture.h"

namespace Zephrun {

DESCRIBE_RECORD(UnlockableFeature, m_name, m_unlockLevel, m_FTUEPhaseToTrigger, m_image, m_localisationId,
                m_showMeTargetPage, m_keyImageSilhouetteTint)
DESCRIBE(FeatureUnlockManager, MonoSingleton<FeatureUnlockManager>, m_FeatureList)

template <class T>
const UnlockableFeature* FeatureUnlockManager::Find(T UnlockableFeature::*field, const auto& value) {
    // The result points into the manager's list and stays valid only as long as that list is
    // unchanged.
    if (IsNull()) return nullptr;
    const std::vector<UnlockableFeature>& features = Instance()->m_FeatureList;
    const auto found = std::ranges::find(features, value, field);
    return found == features.end() ? nullptr : &*found;
}

bool FeatureUnlockManager::TriggerUnlockForLevel(PlayerStateWriter& writer, int32_t level) {
    const UnlockableFeature* feature = GetFeatureUnlockForLevel(level);
    // The result tells the ladder whether to announce the feature, so a missing or already open
    // one is not announced.
    return feature && FTUEManager::ActivatePhase(writer, feature->m_FTUEPhaseToTrigger);
}

const UnlockableFeature* FeatureUnlockManager::GetFeatureUnlockForLevel(int32_t level) {
    return Find(&UnlockableFeature::m_unlockLevel, level);
}

bool FeatureUnlockManager::CheckFeatureUnlockStatus(const UnlockableFeature& featureData) {
    return FTUEManager::IsPhaseActive(featureData.m_FTUEPhaseToTrigger) ||
           FTUEManager::IsPhaseComplete(featureData.m_FTUEPhaseToTrigger);
}
bool FeatureUnlockManager::CheckFeatureUnlockStatus(int32_t level) {
    const UnlockableFeature* feature = GetFeatureUnlockForLevel(level);
    return feature && CheckFeatureUnlockStatus(*feature);
}
bool FeatureUnlockManager::CheckFeatureUnlockStatus(int32_t level, LanguageStringIdentifier feature) {
    return level >= FeatureUnlockedLevel(feature);
}

int32_t FeatureUnlockManager::FeatureUnlockedLevel(LanguageStringIdentifier feature) {
    const UnlockableFeature* found = Find(&UnlockableFeature::m_localisationId, feature);
    return found ? found->m_unlockLevel : std::numeric_limits<int32_t>::max();
}
int32_t FeatureUnlockManager::GetFeatureUnlockLevelByName(std::string_view name) {
    const UnlockableFeature* found = Find(&UnlockableFeature::m_name, name);
    // Test for -1 before comparing, because every level from 0 up would seem to have reached it.
    return found ? found->m_unlockLevel : -1;
}

} // namespace Zephrun
