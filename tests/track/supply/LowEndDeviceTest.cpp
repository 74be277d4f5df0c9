/*
 * Loads the track scene with no optional device feature enabled and checks that a usable road
 * still appears with less scenery. The data folders and layer names are set before the scene
 * loads, then an event starts the work and frames run until the track is ready.
 */
#include "app/GameHost.h"
#include "core/events/PQEventDispatch.h"
#include "platform/data/Resources.h"
#include "platform/objects/Layers.h"
#include "platform/world/MeshRenderer.h"
#include "platform/world/World.h"
#include "presentation/world/SkyboxController.h"
#include "shell/LayerNames.h"
#include "tests/platform/EngineTest.h"
#include "track/builder/TracksManager.h"

namespace {

using namespace Zephrun;

// The game's real track data, without the rest of the game.
class LowEndDevice : public EngineTest {
protected:
    LowEndDevice() {
        GameHost::AddDataFolders();
        Layers::SetNames(LayerNames::All);
    }
    // Clears the shared resource state, so that the real game data does not carry over into
    // another test.
    ~LowEndDevice() override { Resources::Reset(); }
};

TEST_F(LowEndDevice, BuildsTheRoadWithReducedScenery) {
    Scenes::Load("s_tracks"); // no optional device feature is enabled
    RunFrames(3);
    PQEventDispatch::GenerateEvent(EventNames::InitialGameLoadComplete);
    RunFrames(120);
    EXPECT_TRUE(TracksManager::Instance()->IsReadyForRun());
    EXPECT_FALSE(Scenes::FindFirst<SkyboxController>());
    EXPECT_TRUE(World::Sky());
    // Only the ground of the scenery remains.
    for (const ScenicSegment* scenic : Scenes::FindAll<ScenicSegment>()) {
        const std::vector<MeshRenderer*> models = scenic->Owner().GetAllInSubtree<MeshRenderer>();
        // Without this check a scenic segment that had lost all its models would pass the loop
        // below unnoticed.
        EXPECT_FALSE(models.empty()) << scenic->Name();
        for (const MeshRenderer* model : models) EXPECT_NE(model->Owner().Layer(), 0) << scenic->Name();
    }
}

} // namespace
