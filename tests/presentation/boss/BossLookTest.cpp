#include "debug/EditorLoader.h"
#include "presentation/boss/BossLoader.h"
#include "presentation/boss/BossMovementController.h"
#include "presentation/boss/BossMineController.h"
#include "platform/animation/Animator.h"
#include "shell/flow/GameFlow.h"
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
    RunUntil([] { return BossLoader::CurrentBoss(); });
    auto state = [] { return std::string(BossLoader::CurrentBoss()->Owner().GetInSubtree<Animator>(Object::Include::Inactive)->CurrentState()); };
    int shot = 0;
    std::map<std::string, int> seen;
    auto snap = [&](const std::string& what) {
        char name[96];
        std::snprintf(name, sizeof name, "build/b%02d_%s.png", shot++, what.c_str());
        Photograph(name);
    };
    for (int i = 0; i < 60 * 26; ++i) {
        const std::string before = state();
        RunFrame();
        const std::string now = state();
        if (now != before) { seen[now]++; std::printf("%.2f %s\n", i / 60.0, now.c_str()); }
        if (seen[now] == 1 && i % 8 == 0 && now != "Hover") snap(now);
        if (i > 600 && i % 150 == 0) {
            for (auto& mine : BossLoader::ProjectilesHolder()->Children())
                if (auto* m = mine->Get<BossInteractableMineController>()) { m->OnAttackedByCharacter(); snap("sent"); break; }
        }
        if (i > 600 && i % 150 == 12) snap("returning");
    }
}
}
}
