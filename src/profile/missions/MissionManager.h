#pragma once

#include "core/systems/MonoSingleton.h"
#include "profile/missions/MissionCriteria.h"

namespace Zephrun {

class Mission;
class PlayerState;
class PlayerStateWriter;
struct MissionProgress;

// Chooses the missions that the player works on, starts them with a run and pays them at its end.
//
// A new player works through the tutorial missions one by one. After that there are always two current
// missions, one from chain A and one from chain B. A chain starts again after its last mission.
class MissionManager : public MonoSingleton<MissionManager> {
    REFLECTED
public:
    static constexpr int StartOrder = -1; // before the missions, which add themselves when they start
    // Bits for ProcessEndRun and UpdateIndicies.
    static constexpr int32_t ChainA = 1;
    static constexpr int32_t ChainB = 2;
    static constexpr int32_t BothChains = ChainA | ChainB;

    // --- The current missions ---

    // True from StartMissions until the missions' run is ended after the results.
    bool IsActive() const { return m_active; }
    // True while the player works on the tutorial missions.
    bool IsFTUEActive() const;
    // Returns null for an invalid index.
    Mission* GetFTUEMission(int32_t index) const;
    // The mission that the player works on in one of the two chains. Null past the chain's end. A tutorial
    // mission stands in chain A.
    Mission* GetCurrentMission(bool isChainA) const;
    Mission* GetNextMission(bool isChainA) const;
    // Follows from the profile, in which a payment has already moved on to the next mission.
    int32_t GetNextMissionIndex(bool isChainA) const;
    // Whether one of the current missions is complete, so that its prizes are still to be shown.
    static bool IsCurrentMissionComplete();
    bool LastCompleteChainA() const;
    void GetOverallMissionProgress(int32_t& completed, int32_t& total) const;

    // --- The course of a run ---

    void StartMissions();
    // Pays the completed missions and stores the others' progress, in the run's final transaction.
    void EndMissions(PlayerStateWriter& writer);
    // The progress of the run's missions that are not yet paid.
    std::vector<MissionProgress> ProgressOfRun() const;
    // Ends the missions of the last session's run, which had this progress. Another profile or an update of
    // the game can have replaced them; then they do not count.
    void EndMissionsOfLastRun(PlayerStateWriter& writer, const std::vector<MissionProgress>& progress);
    // Returns true if a current mission is complete. Otherwise it ends the missions' run.
    bool PrepareForResults();
    // Ends the missions' run and moves on to the next missions of these chains.
    void ProcessEndRun(int32_t missionEnded);
    // Records that the mission's target was reached, and announces it soon.
    void Completed(Mission& mission);
    // Records that the player has paid to skip the mission.
    void Skipped(Mission& mission);
    // Pays the completed missions. Opens its own transaction if the writer is null.
    void StoreCompletedMissionProgress(PlayerStateWriter* writer);
    void StoreAllProgress(PlayerStateWriter& writer);
    // Reads the current missions of these chains from the profile.
    void UpdateIndicies(int32_t missionEnded);
    // The index 0 restarts the tutorial and with it all missions.
    void SetFTUEMission(int32_t index, PlayerStateWriter& writer);
    void ResetMissions();

    // --- Registration: each mission adds itself ---

    void Add(Mission& mission);
    void Sort();

    // --- The criteria. Editing them invalidates the returned pointers. ---

    int32_t NumCriteria() const { return static_cast<int32_t>(m_criteria.size()); }
    // These return null for an unknown criterion.
    const MissionCriteria* FindMissionCriteriaByType(MissionCriteria::CriteriaType type) const;
    const MissionCriteria* FindMissionCriteria(std::string_view keyValue) const;
    const MissionCriteria* GetCriteriaByIndex(int32_t index) const;
    const std::string* GetCriteriaKey(int32_t index) const;
    void SortCriteria();
    void AddNewCriteria();
    // Replaces the criterion with the same key, if there is one.
    void AddCriteria(const MissionCriteria& criteria);
    bool RemoveCriteria(const MissionCriteria& criteria);

    Ref<Mission> LastComplete; // the mission whose target was reached last

protected:
    void OnStart() override;

private:
    using MissionList = std::vector<Ref<Mission>>;

    void Event_CutsceneFinished();
    void Event_PlayerStateCreated(PlayerStateWriter& writer);
    void Event_PlayerStateLoadComplete(const PlayerState& state);

    std::array<MissionList*, 3> AllMissions() { return {&m_missionsA, &m_missionsB, &m_FTUEMissions}; }
    std::array<const MissionList*, 3> AllMissions() const {
        return {&m_missionsA, &m_missionsB, &m_FTUEMissions};
    }
    const MissionList& Chain(bool isChainA) const { return isChainA ? m_missionsA : m_missionsB; }
    Routine DelayShowMissionCompleted(Ref<Mission> mission);
    void AddCompleted(Mission& mission);
    void Pay(Mission& mission, PlayerStateWriter& writer);
    void MoveOn(const Mission& mission, PlayerStateWriter& writer) const;

    std::vector<MissionCriteria> m_criteria;
    MissionList m_missionsA;
    MissionList m_missionsB;
    MissionList m_FTUEMissions;
    MissionList m_CompletedMissions; // not yet paid, in the order of completion
    int32_t m_FTUEMission = 0;
    int32_t m_ChainAMission = 0;
    int32_t m_ChainBMission = 0;
    bool m_active = false;
};

} // namespace Zephrun
