#include "presentation/boss/BossMine.h"
#include "content/scoring/Dashing.h"
#include "platform/text/Format.h"
#include "tests/presentation/boss/BossTest.h"

namespace {

using namespace Zephrun;

class BossMineTest : public BossTest {
protected:
    // The tuning of the scene "s_vorbekBoss", in seconds before the runner reaches a marker.
    static constexpr float FiringWindowStart = 3.7f;
    static constexpr float FiringWindowEnd = 2.2f;

    static constexpr int64_t pointsPerHit = 500;

    static std::string MarkerAt(std::string_view type, std::string_view lane, int distance) {
        return Format(R"(<use template="track/boss_mine" m_type="{0}" m_lane="{1}" Distance="{2}"/>)", type,
                      lane, distance);
    }
    void RunInto(std::string_view type) {
        StartChase(MarkerAt(type, "Middle", 15));
        RunUntilFired(1);
        Score().SetCurrentHeldRings(10);
        while (MineAhead() > 3) {
            const bool lies = Mine().Owner().Position() == Mine().MineDestination.m_location;
            EXPECT_TRUE(lies || !HasLanded(Mine()));
            RunFrame();
        }
        EXPECT_TRUE(HasLanded(Mine()));
    }
};

TEST_F(BossMineTest, MarkersAreReadyToFireOnlyWhileThereIsTimeForTheFlight) {
    StartChase(MarkerAt("Permanent", "Left", 15));
    BossAnimator().SetEnabled(false);
    const Ref<BossMine> marker = Weapon().GetFirstUnprimedMine();
    const auto timeLeft = [&] {
        return (marker->Owner().Position().z - Runner().CurrentPosition().z) / Speed;
    };
    RunUntil([] { return Weapon().HasPrimedMineReady(); });
    EXPECT_NEAR(timeLeft(), FiringWindowStart, 0.05f);
    RunUntil([] { return !Weapon().HasPrimedMineReady(); });
    EXPECT_NEAR(timeLeft(), FiringWindowEnd, 0.05f);
    EXPECT_TRUE(Mines().empty());
}

TEST_F(BossMineTest, AMineLeavesWhenTheAnimatorLeavesItsFiringState) {
    StartChase(MarkerAt("Permanent", "Left", 15));
    std::string before;
    while (Mines().empty()) {
        before = BossAnimator().CurrentState();
        RunFrame();
    }
    EXPECT_EQ(before, "Fire");
    EXPECT_EQ(BossAnimator().CurrentState(), "Recoil");
}

TEST_F(BossMineTest, ALandedMineCostsTheRings) {
    RunInto("Permanent");
    RunFor(0.5);
    EXPECT_EQ(Score().CurrentHeldRings(), 0);
    EXPECT_TRUE(Runner().IsAlive());
    EXPECT_EQ(GetStat(Stat::BossHit_Run), 0);
}

TEST_F(BossMineTest, AMineThatCanBeSentBackAlsoHurtsARunnerWhoDoesNotAttack) {
    RunInto("Interactable");
    RunFor(0.5);
    EXPECT_EQ(Score().CurrentHeldRings(), 0);
    EXPECT_EQ(GetStat(Stat::BossHit_Run), 0);
}

TEST_F(BossMineTest, AShieldWithstandsTheMines) {
    StartChase(MarkerAt("Permanent", "Middle", 6) + MarkerAt("Interactable", "Middle", 14));
    RunUntilFired(2);
    Score().SetCurrentHeldRings(10);
    Runner().SetShieldMode(true);
    RunUntil([] { return MineAhead(1) < -5; }); // a hit would end the shield after a moment
    EXPECT_TRUE(Runner().IsInShieldMode());
    EXPECT_EQ(Score().CurrentHeldRings(), 10);
}

TEST_F(BossMineTest, ADashSmashesTheMinesWithoutPoints) {
    StartChase(MarkerAt("Permanent", "Middle", 6) + MarkerAt("Interactable", "Middle", 20));
    RunUntilFired(2);
    Score().SetCurrentHeldRings(10);
    Dashing::Instance()->RequestInstantDash();
    const Ref<BossMineController> mines[] = {&Mine(0), &Mine(1)};
    for (const Ref<BossMineController>& mine : mines) {
        RunUntil([&] { return mine->MineDestination.m_location.z < Runner().CurrentPosition().z + 0.5f; });
        EXPECT_FALSE(mine->Owner().IsActive());
    }
    RunFor(0.5);
    EXPECT_EQ(Score().CurrentHeldRings(), 10);
    EXPECT_EQ(GetStat(Stat::BossHit_Run), 0);
    EXPECT_EQ(GetStat(Stat::NearMiss_Run), 0);
}

// Some have landed, and others are still in the air.
TEST_F(BossMineTest, TheMinesInSightFizzleOutWhenADashEnds) {
    StartChase(MarkerAt("Permanent", "Left", 4) + MarkerAt("Interactable", "Right", 10) +
               MarkerAt("Permanent", "Middle", 16) + MarkerAt("Interactable", "Left", 22));
    RunUntilFired(4);
    Dashing::Instance()->RequestInstantDash();
    RunUntil([] { return HasLanded(Mine(1)); });
    ASSERT_FALSE(HasLanded(Mine(3)));
    Dashing::Instance()->DepleteDashMeter();

    constexpr const char* names[] = {"ball", "shadow", "mark"};
    std::vector<Ref<Object>> parts;
    for (const auto& mine : Mines()) {
        for (const char* name : names) parts.emplace_back(mine->FindChild(name));
    }
    const auto size = [](const Ref<Object>& part) {
        return part && part->IsActiveInHierarchy() ? part->LocalScale().x : 0;
    };
    for (int frame = 0; frame < 60; ++frame) {
        std::vector<float> before;
        for (const auto& part : parts) before.push_back(size(part));
        RunFrame();
        for (std::size_t i = 0; i < parts.size(); ++i)
            EXPECT_GT(size(parts[i]), before[i] - 0.3f) << names[i % std::size(names)] << " vanishes";
    }
    for (const auto& part : parts) EXPECT_EQ(size(part), 0);
    EXPECT_EQ(GetStat(Stat::BossHit_Run), 0);
    RunUntil([] { return Mines().empty(); });
    RunUntilFired(1); // at the next lap's markers
}

TEST_F(BossMineTest, AMineThatIsAttackedHitsTheBossOnce) {
    RunInto("Interactable");
    Swipe(Direction::Up);
    RunFor(4);
    EXPECT_EQ(GetStat(Stat::BossHit_Run), 1);
    EXPECT_EQ(GetStat(Stat::VorbekHit_Run), 1);

    RunUntil([] { return !Mines().empty() && HasLanded(Mine()) && MineAhead() < 3; });
    Swipe(Direction::Down);
    RunFor(4);
    EXPECT_EQ(GetStat(Stat::BossHit_Run), 2);
    EXPECT_EQ(Score().GetTotalScoreFromCriteria(Scoring::ScoreCriteria::BossMine), 2 * pointsPerHit);
    EXPECT_EQ(Score().CurrentHeldRings(), 10);
}

TEST_F(BossMineTest, ACompanionSpriteDoublesTheHitsButNotTheScore) {
    SetRoad(PlainRoad);
    Start();
    EquipSprite("ember");
    Object::Make("editor").Add<EditorLoader>().m_forceBoss = true;
    BeginChase();
    Weapon().Owner().Send("OnMineHit");
    EXPECT_EQ(GetStat(Stat::BossHit_Run), 2);
    EXPECT_EQ(GetStat(Stat::VorbekHit_Run), 2);
    EXPECT_EQ(Score().GetTotalScoreFromCriteria(Scoring::ScoreCriteria::BossMine), pointsPerHit);
}

TEST_F(BossMineTest, MinesForOneLaneQueueUpAndLandInOrder) {
    StartChase(MarkerAt("Permanent", "Left", 6) + MarkerAt("Permanent", "Left", 14));
    RunUntilFired(2);
    const Ref<BossMineController> first = &Mine(0), second = &Mine(1);
    EXPECT_LT(first->MineDestination.m_location.z, second->MineDestination.m_location.z);
    EXPECT_EQ(Weapon().GetPositionInStagingQueue(*second, TrackPiece::Lane::Left), 1);
    RunUntil([&] { return HasLanded(*first); });
    EXPECT_FALSE(HasLanded(*second));
    EXPECT_EQ(Weapon().GetPositionInStagingQueue(*second, TrackPiece::Lane::Left), 0);
    RunUntil([&] { return HasLanded(*second); });
    EXPECT_GT(MineAhead(1), 0.7f * Speed); // in time to dodge

    // Both end with the segment that they lie on.
    RunUntil([&] { return !first && !second; });
}

} // namespace
