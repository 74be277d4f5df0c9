#include "profile/achievements/AchievementsManager.h"

#include "core/events/PQEventDispatch.h"
#include "core/save/PQPropertyList.h"
#include "profile/PlayerStateWriter.h"
#include "profile/achievements/Achievement.h"
#include "server/friends/BXPluginSocial.h"
#include "shell/flow/GameFlow.h"

namespace Zephrun {

DESCRIBE(AchievementsManager, MonoSingleton<AchievementsManager>, Event_PlayerStateLoadComplete,
         Event_OnPropertyStoreSave, Event_OnPropertyStoreLoad)

namespace {

std::string PendingKey(const Achievement& achievement) {
    return "AchievementPending_" + achievement.Owner().Name();
}

} // namespace

void AchievementsManager::OnCreate() {
    MonoSingleton::OnCreate();
    for (Achievement* achievement : Owner().GetAllInSubtree<Achievement>())
        m_achievements.emplace_back(achievement);
}

void AchievementsManager::OnStart() {
    PQEventDispatch::RegisterInterest(EventNames::PlayerStateLoadComplete, this);
    PQEventDispatch::RegisterInterest(EventNames::OnPropertyStoreSave, this);
    // Before the profile, because creating one can bring new progress.
    PQEventDispatch::RegisterInterest(EventNames::OnPropertyStoreLoad, this, PQEventDispatch::Priority::High);
}

Achievement* AchievementsManager::GetAchievement(int32_t index) const {
    return index >= 0 && index < GetNumAchievements() ? m_achievements[index].Get() : nullptr;
}

int32_t AchievementsManager::CalcNumAchievementsUnlocked() const {
    return static_cast<int32_t>(std::ranges::count_if(
        m_achievements, [](const Ref<Achievement>& achievement) { return achievement->Unlocked(); }));
}

void AchievementsManager::ReportAllProgress() const {
    for (const Ref<Achievement>& achievement : m_achievements)
        BXPluginSocial::ReportAchievement(achievement->AchievementID(), achievement->Progress());
}

void AchievementsManager::OnLate() {
    if (m_dirtyAchievement && !GameFlow::RunInProgress() && PlayerState::Instance()) StoreProgress();
}

void AchievementsManager::StoreProgress() {
    PlayerStateWriter writer("Achievement progress");
    for (const Ref<Achievement>& achievement : m_achievements) {
        const std::optional<float> progress = achievement->PendingCompletion();
        if (!progress) continue;
        writer.PlayerState.SetAchievementProgress(achievement->Owner().Name(), *progress);
        BXPluginSocial::ReportAchievement(achievement->AchievementID(), *progress);
        achievement->ClearPendingCompletion();
    }
    writer.Dispose();
    m_dirtyAchievement = false;
}

void AchievementsManager::Event_OnPropertyStoreSave(PQPropertyList& properties) {
    for (const Ref<Achievement>& achievement : m_achievements) {
        if (const std::optional<float> progress = achievement->PendingCompletion())
            properties.AddProperty(PendingKey(*achievement), *progress);
    }
}

void AchievementsManager::Event_OnPropertyStoreLoad(PQPropertyList& properties) {
    for (const Ref<Achievement>& achievement : m_achievements) {
        const std::string key = PendingKey(*achievement);
        achievement->ClearPendingCompletion();
        if (properties.PropertyValid(key)) achievement->AwardAchievement(properties.AsFloat(key));
    }
}

} // namespace Zephrun
