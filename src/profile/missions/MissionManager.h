#pragma once

namespace Zephrun {

class Mission;
class PlayerStateWriter;

// Tracks the player's current missions during a run.
// PENDING: MissionManager. Placeholder: there are no missions.
class MissionManager {
public:
    static void StartMissions() {}
    // Stores the missions' progress in the run's final transaction.
    static void EndMissions(PlayerStateWriter& /*writer*/) {}
    // Pays the completed missions. Opens its own transaction if the writer is null.
    static void StoreCompletedMissionProgress(PlayerStateWriter* /*writer*/) {}
    // The mission that the player works on in one of the two chains. Null past the chain's end.
    static Mission* GetCurrentMission(bool /*isChainA*/) { return nullptr; }
    // True from StartMissions until the missions' run is ended after the results.
    static bool IsActive() { return false; }
    // Returns true if a current mission is complete. Otherwise it ends the missions' run.
    static bool PrepareForResults() { return false; }
};

} // namespace Zephrun
