#include "platform/sound/AudioSource.h"
#include "platform/sound/SoundClip.h"
#include "platform/world/World.h"
#include "presentation/sound/MusicManager.h"
#include "shell/flow/GameFlow.h"
#include "tests/AllocationCount.h"
#include "tests/presentation/boss/BossTest.h"
#include "track/supply/TrackResourcesManager.h"

namespace {

using namespace Zephrun;

class BossRunTest : public BossTest {
protected:
    static std::string Music() {
        return Scenes::FindFirst<MusicManager>()->Get<AudioSource>()->clip()->Name();
    }
    static float SkyBrightness() {
        const glm::vec4* tint = World::Globals().Find(ShaderName("_SkyTint"));
        return tint ? tint->r : 1;
    }
    static bool IsVorbekVisible() { return Boss().FindDescendant("vorbek")->IsActive(); }
    static void ExpectNoBoss() {
        EXPECT_FALSE(BossLoader::IsBossLoaded());
        EXPECT_EQ(Scenes::FindFirst<BossController>(Object::Include::Inactive), nullptr);
        EXPECT_TRUE(Mines().empty());
        EXPECT_EQ(Music(), "sounds/music/menu");
        EXPECT_EQ(SkyBrightness(), 1);
    }
};

constexpr std::string_view oneMine = R"(<use template="track/boss_mine" m_lane="Left" Distance="15"/>)";

TEST_F(BossRunTest, VorbekFliesInTauntsAndThenStaysAheadOfTheRunner) {
    SetRoad(PlainRoad);
    Start();
    Object::Make("editor").Add<EditorLoader>().m_forceBoss = true;
    BeginRun();
    RunUntil(GameFlow::RunInProgress);
    using enum MainTrackMovementController::State;
    RunUntil([&] { return Movement().CurrentState() == Running; }, 2);
    EXPECT_FALSE(IsVorbekVisible()); // the runner is off before he appears
    RunUntil(IsVorbekVisible);
    EXPECT_LT(Boss().Position().x, -8);
    RunUntil([] { return BossAnimator().CurrentState() == "Taunt"; }, 5);
    EXPECT_EQ(Music(), "sounds/music/boss");
    EXPECT_FALSE(Mines().size());

    RunFor(4);
    for (int second = 0; second < 20; ++second) {
        RunFor(1);
        EXPECT_NEAR(BossAhead(), DistanceAhead, 0.5f);
        EXPECT_NEAR(Boss().Position().x, 0, 0.1f);
        EXPECT_LT(Boss().Forward().z, -0.9f); // he faces the runner
    }
    EXPECT_EQ(TrackResourcesManager::Instance()->GetSpeedDescriptor(),
              BossLoader::CurrentBoss()->GetSpeedDescriptor());
}

TEST_F(BossRunTest, EndsWithTheRunAndBeginsAgainInTheNext) {
    StartChase(oneMine);
    RunUntilFired(1);
    EXPECT_LT(SkyBrightness(), 0.8f);
    Runner().KillPlayer();
    WaitForResults();
    RunFor(2);
    ExpectNoBoss();

    BeginChase();
    EXPECT_EQ(Music(), "sounds/music/boss");
    RunUntilFired(1);
    RunFor(0.4);
    Tap("pause");
    WaitForPages();
    const glm::vec3 minePosition = Mine().Owner().Position();
    RunFor(1);
    EXPECT_EQ(Mine().Owner().Position(), minePosition);
    Tap("quit");
    WaitForResults();
    RunFor(2);
    ExpectNoBoss();
}

TEST_F(BossRunTest, HisMusicDoesNotReturnInALaterRunWithoutHim) {
    StartChase({});
    Runner().KillPlayer();
    WaitForResults();
    EditorLoader::Find()->m_forceBoss = false;
    StartRun();
    EXPECT_TRUE(Music().starts_with("sounds/music/Zone")) << Music();
}

TEST_F(BossRunTest, NoNumberOfHitsDrivesHimOff) {
    StartChase(oneMine);
    RunFor(4); // until he has his distance
    const auto distance = [] { return BossAnimator().Owner().Position().z - Runner().CurrentPosition().z; };
    for (int hit = 0; hit < 20; ++hit) Boss().Send("OnMineHit");
    EXPECT_EQ(GetStat(Stat::BossHit_Run), 20);
    for (int second = 0; second < 10; ++second) {
        RunFor(1);
        EXPECT_NEAR(distance(), DistanceAhead, 3);
    }
    EXPECT_LT(SkyBrightness(), 0.8f);
    RunUntil([] { return Mines().empty(); });
    RunUntilFired(1);
}

TEST_F(BossRunTest, AfterARevivalHeKeepsHisDistanceAndTheWaitingMinesAreGone) {
    SetReviveChoice(ReviveChoice::Pay);
    StartChase(oneMine);
    SetPremiumRings(100);
    RunUntilFired(1);
    const Ref<BossMineController> mine = &Mine();
    Runner().TakeSoftHit(false);
    RunUntil([] { return Movement().IsDeadState(); });
    while (Movement().IsDeadState() || Movement().IsResurrecting() || Movement().IsWaitingForRevive()) {
        RunFrame();
        ASSERT_FALSE(mine && HasLanded(*mine));
    }
    RunFor(3);
    EXPECT_FALSE(mine);
    EXPECT_NEAR(BossAhead(), DistanceAhead, 0.5f);
    EXPECT_EQ(Music(), "sounds/music/boss");
}

// Without an interval, the world moves back to the origin again and again.
TEST_F(BossRunTest, NothingJumpsWhenTheWorldMovesBackToTheOrigin) {
    StartChase(oneMine, 0);
    RunUntilFired(1);
    const Ref<BossMineController> mine = &Mine();
    int moves = 0;
    float before = Runner().CurrentPosition().z;
    float mineAhead = mine->Owner().Position().z - before;
    while (mine && !HasLanded(*mine)) {
        RunFrame();
        const float runner = Runner().CurrentPosition().z;
        if (runner < std::exchange(before, runner)) ++moves;
        const float ahead = mine->Owner().Position().z - runner;
        EXPECT_NEAR(ahead, std::exchange(mineAhead, ahead), 0.7f);
        EXPECT_NEAR(BossAhead(), DistanceAhead, 0.5f);
    }
    ASSERT_TRUE(mine);
    EXPECT_GE(moves, 1);
}

TEST_F(BossRunTest, TheChaseAllocatesNothing) {
    StartChase({});
    RunFor(20); // until the overlays of the run's start are over
    int allocatingFrames = 0;
    for (int frame = 0; frame < 120; ++frame) {
        const std::string text = ScreenText();
        const AllocationCount allocations;
        RunFrame();
        const int allocated = allocations.SinceStart();
        if (allocated > 0 && ScreenText() == text) ++allocatingFrames;
    }
    EXPECT_EQ(allocatingFrames, 0);
}

} // namespace
