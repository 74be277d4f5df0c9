#pragma once

namespace Zephrun {

class PlayerStateWriter;

// Tracks the player's current missions during a run.
// PENDING: MissionManager. Placeholder: there are no missions.
class MissionManager {
public:
    static void StartMissions() {}
    // Stores the missions' progress in the run's final transaction.
    static void EndMissions(PlayerStateWriter& /*writer*/) {}
};

} // namespace Zephrun
