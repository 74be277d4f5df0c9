#pragma once

#include "core/systems/MonoSingleton.h"

namespace Zephrun {

class Achievement;
class PlayerState;
class PQPropertyList;

// Owns the achievements, which are the Achievement components below its object, and stores their progress in
// the profile. Progress made during a run is stored in one transaction after the run. Until then every save
// contains it, so the next start stores it if the game ends first.
class AchievementsManager : public MonoSingleton<AchievementsManager> {
    REFLECTED
public:
    int32_t GetNumAchievements() const { return static_cast<int32_t>(m_achievements.size()); }
    // Returns null if the index is invalid.
    Achievement* GetAchievement(int32_t index) const;
    int32_t CalcNumAchievementsUnlocked() const;

    // Reports the stored progress to the platform's social service.
    void ReportAllProgress() const;
    // An achievement calls this when it has new progress to store.
    void SetDirty() { m_dirtyAchievement = true; }

protected:
    void OnCreate() override;
    void OnStart() override;
    void OnLate() override;

private:
    void Event_PlayerStateLoadComplete(const PlayerState&) { ReportAllProgress(); }
    void Event_OnPropertyStoreSave(PQPropertyList& properties);
    void Event_OnPropertyStoreLoad(PQPropertyList& properties);
    void StoreProgress();

    std::vector<Ref<Achievement>> m_achievements;
    bool m_dirtyAchievement = false;
};

} // namespace Zephrun
