#include "debug/EditorLoader.h"
#include "presentation/boss/BossLoader.h"
#include "presentation/boss/BossMovementController.h"
#include "tests/RunTest.h"
namespace Zephrun {
namespace {
class BossLookTest : public RunTest {};
TEST_F(BossLookTest, Pictures) {
    SetRoad(R"(<segment name="P-01">
       <use template="track/boss_mine" m_type="Interactable" m_lane="Left" Distance="5"/>
       <use template="track/boss_mine" m_type="Permanent" m_lane="Right" Distance="20"/></segment>
       <segment name="P-02"><use template="track/boss_mine" m_type="Interactable" m_lane="Right" Distance="5"/>
       <use template="track/boss_mine" m_type="Permanent" m_lane="Left" Distance="15"/></segment>)");
    Start();
    SetJunctionInterval(60);
    Object::Make("editor").Add<EditorLoader>().m_forceBoss = true;
    BeginRun();
    RunUntil(GameFlow::IsRunInProgress);
    for (int i = 0; i < 40; ++i) {
        RunFor(0.3);
        char name[64];
        std::snprintf(name, sizeof name, "build/boss_%02d.png", i);
        Photograph(name);
        if (BossLoader::CurrentBoss()) {
            const auto p = BossLoader::CurrentBoss()->Owner().Position();
            std::printf("%d boss %.1f %.1f %.1f runner %.1f alive %d mines %zu\n", i, p.x, p.y, p.z, Runner().CurrentPosition().z, Runner().IsAlive(), BossLoader::ProjectilesHolder()->Children().size());
        }
        if (!GameFlow::IsRunInProgress()) break;
    }
}
}
}
