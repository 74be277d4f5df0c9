#include "platform/objects/Time.h"
#include "profile/PlayerStateWriter.h"
#include "profile/missions/Mission.h"
#include "profile/missions/MissionManager.h"
#include "tests/AllocationCount.h"
#include "tests/Autopilot.h"
#include "tests/RunTest.h"
#include "ui/stacks/OverlaySystem.h"

namespace {

using namespace Zephrun;

// Counts only the game's own frames, and not what the autopilot allocates between them.
class RunAllocations : public RunTest {
protected:
    void RunFrame() override {
        const AllocationCount allocations;
        RunTest::RunFrame();
        const int allocated = allocations.SinceStart();
        // These two overlays bring new texts, so they may allocate as they open and close.
        const OverlaySystem& overlays = *OverlaySystem::Instance();
        const std::pair open(overlays.IsOpen(OverlayPageIdentifier::combo),
                             overlays.IsOpen(OverlayPageIdentifier::ingame_dashchargedprompt));
        if (std::exchange(m_open, open) != open) m_overlayChanged = Time::Scaled();
        if (!m_isWarm || Time::Scaled() < m_overlayChanged + 0.5) return;
        EXPECT_EQ(allocated, 0) << Whereabouts();
    }

    // Missions from both chains that the run cannot complete, because completing one allocates.
    static void WorkOnEndlessMissions() {
        PlayerStateWriter writer("Skipping the tutorial missions");
        MissionManager& manager = *MissionManager::Instance();
        manager.SetFTUEMission(-1, writer);
        writer.Dispose();
        manager.UpdateIndicies(3);
        for (const bool isChainA : {true, false})
            manager.GetCurrentMission(isChainA)->m_NumericalTarget = std::numeric_limits<int32_t>::max();
    }

    bool m_isWarm = false;

private:
    std::pair<bool, bool> m_open;
    double m_overlayChanged = 0;
};

TEST_F(RunAllocations, AFrameAllocatesNothingOnceThePoolsAreWarm) {
    Start();
    SetFullTeam();
    SetJunctionInterval(1000); // a zone change loads files
    WorkOnEndlessMissions();
    StartRun();
    Swipe(Direction::Up); // a runner's first jump allocates
    Autopilot autopilot(*this);
    autopilot.PlayFor(30);
    m_isWarm = true;
    autopilot.PlayFor(45);
    m_isWarm = false;
    EXPECT_TRUE(Runner().IsAlive());
    EXPECT_GT(MissionManager::Instance()->GetCurrentMission(true)->CalculateProgress(), 0);
}

} // namespace
