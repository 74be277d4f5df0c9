#pragma once

#include "core/systems/MonoSingleton.h"

namespace Zephrun {

class Mission;
class PlayerStateWriter;

// Chooses the missions that the player works on, starts them with a run and pays them at its end.
// PENDING: MissionManager. Placeholder: there are no missions.
class MissionManager : public MonoSingleton<MissionManager> {
    REFLECTED
public:
    // --- The current missions ---

    // True from StartMissions until the missions' run is ended after the results.
    bool IsActive() const { return false; }
    // True while the player works on the tutorial missions.
    bool IsFTUEActive() const { return false; }
    // The mission that the player works on in one of the two chains. Null past the chain's end.
    Mission* GetCurrentMission(bool /*isChainA*/) const { return nullptr; }
    Mission* GetNextMission(bool /*isChainA*/) const { return nullptr; }
    bool LastCompleteChainA() const { return true; }
    void GetOverallMissionProgress(int32_t& completed, int32_t& total) const { completed = total = 0; }

    // --- The course of a run ---

    void StartMissions() {}
    // Pays the completed missions and stores the others' progress, in the run's final transaction.
    void EndMissions(PlayerStateWriter& /*writer*/) {}
    // Returns true if a current mission is complete. Otherwise it ends the missions' run.
    bool PrepareForResults() { return false; }
    // Ends the missions' run and moves on to the next missions. Bit 0 stands for chain A and bit 1 for chain
    // B.
    void ProcessEndRun(int32_t /*missionEnded*/) {}
    // Records that the player has paid to skip the mission.
    void Skipped(Mission& /*mission*/) {}
    // Pays the completed missions. Opens its own transaction if the writer is null.
    void StoreCompletedMissionProgress(PlayerStateWriter* /*writer*/) {}
};

} // namespace Zephrun
