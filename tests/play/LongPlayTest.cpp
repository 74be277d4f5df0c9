#include "content/placeables/Enemy.h"
#include "content/scoring/Dashing.h"
#include "platform/text/Parse.h"
#include "platform/window/Screen.h"
#include "presentation/tutorial/FTUEManager.h"
#include "presentation/world/SkyboxController.h"
#include "profile/PlayerState.h"
#include "profile/PlayerStateManager.h"
#include "shell/flow/GameFlow.h"
#include "shell/flow/PauseSystem.h"
#include "tests/Autopilot.h"
#include "tests/EventFixtures.h"
#include "tests/RoadAhead.h"
#include "tests/RunTest.h"
#include "tests/play/RunWatcher.h"
#include "track/builder/TracksManager.h"
#include "track/supply/TrackResourcesManager.h"
#include "ui/pages/OverlayPage.h"
#include "ui/stacks/DialogSystem.h"

#include <random>

namespace {

using namespace Zephrun;

class LongPlay : public RunTest {
protected:
    LongPlay() : RunTest(GTEST_FLAG_GET(random_seed) + 1) {} // fixed unless --gtest_random_seed is given

    // Each of the seven runners starts in turn.
    static void SetTeamForRun(int run) {
        const auto runner = [run](int offset) {
            return CharacterDefines::GetCharacterTypeFromID((run + offset) % 7);
        };
        SetTeam(runner(2), runner(0), runner(5));
    }

    // The next runs have the lessons of the couriers and the detours again.
    static void RepeatLessons() {
        using enum FTUEManager::Phase;
        int32_t lessons = 0;
        for (const FTUEManager::Phase lesson :
             {Tutorial_Brakka, Tutorial_Junction, Tutorial_Grapplex, Tutorial_Umbrik, Tutorial_Crocan})
            lessons |= static_cast<int32_t>(lesson);
        FTUEManager::DebugResetPhases(lessons);
    }

    // The instances of the pools that outlive a zone, by name.
    using Counts = std::map<std::string, std::size_t>;
    static Counts CountPooledObjects() {
        Counts counts{{"segments", Scenes::FindAll<TrackSegment>(Object::Include::Inactive).size()},
                      {"sections", Scenes::FindAll<TrackSection>(Object::Include::Inactive).size()}};
        for (const auto& scene : Scenes::All()) {
            for (const auto& root : scene->Roots()) CountPooled(*root, counts);
        }
        return counts;
    }
    // The objects that belong to no pool. Pools grow with the busiest road so far, but nothing else may.
    static Counts CountUnpooledObjects() {
        Counts counts;
        for (const auto& scene : Scenes::All()) {
            for (const auto& root : scene->Roots()) counts[root->Name()] += CountUnpooled(*root);
        }
        return counts;
    }
    // The pooled objects that are spawned, but are not part of the road.
    static std::vector<std::string> FindStrays() {
        std::vector<std::string> strays;
        for (TrackPlaceable* placeable : Scenes::FindAll<TrackPlaceable>(Object::Include::Inactive)) {
            Object& object = placeable->Owner();
            const auto isSpawned = [&](vxPrefabPool* pools) {
                return pools->GetState(&object) == vxPrefabPool::SpawnState::Spawned;
            };
            if ((isSpawned(TrackResourcesManager::ObjectPools()) ||
                 isSpawned(TrackResourcesManager::TrackPools())) &&
                !object.GetInAncestors<Track>(Object::Include::Inactive))
                strays.push_back(object.Name());
        }
        return strays;
    }

    // One thing that a restless player might do. A reckless one has no rings, never looks at the road, and
    // seldom dashes or pauses.
    void ActAtRandom(Autopilot& autopilot, bool isReckless) {
        if (isReckless) {
            Score().SetCurrentHeldRings(0);
            RunTowardsGap();
        }
        const int action = Draw(100);
        if (action < 40) {
            if (Draw(2)) RunToWorstMoment();
            Swipe(static_cast<Direction>(Draw(4)));
        } else if (action < 55 || (action < 85 && isReckless)) {
            RunFor(Draw(30) / 60.0);
        } else if (action < 85) {
            autopilot.PlayFor(Draw(40) / 10.0);
        } else if (action < 93) {
            if (Draw(isReckless ? 60 : 3) == 0) Dashing::Instance()->FillDashMeter();
            for (int tap = 0; tap < 2; ++tap) TapAt(Screen::Size() / 2);
        } else if (action < 96) {
            ChangeFrameRate();
        } else if (!isReckless || Draw(8) == 0 || !DialogSystem::Instance()->Empty()) {
            Interrupt();
        }
    }

#ifdef __SANITIZE_ADDRESS__
    static constexpr double UnhurtSeconds = 65; // includes a move back to the origin
#else
    static constexpr double UnhurtSeconds = 600;
#endif
    // Lets the autopilot play, and fails at the first hit. `act` is called before each of its steps.
    void PlayUnhurt(const std::function<void()>& act) {
        Autopilot autopilot(*this);
        for (const double end = Time::Real() + UnhurtSeconds; Time::Real() < end;) {
            Runner().SetShieldMode(false); // it would hide a hit
            act();
            autopilot.Step();
            ASSERT_FALSE(Movement().IsDeadState() || Runner().Invincibility().Invincible())
                << "hurt on " << Whereabouts();
        }
    }

    // ZEPHRUN_FRAME_RATE=20 keeps it at one value.
    void ChangeFrameRate() {
        const int drawn = std::array{20, 30, 60, 144}[Draw(4)];
        const char* fixed = std::getenv("ZEPHRUN_FRAME_RATE");
        SetFrameRate(ParseNumber<int>(fixed ? fixed : "").value_or(drawn));
    }

private:
    static void CountPooled(Object& object, Counts& counts) {
        if (TrackResourcesManager::ObjectPools()->GetState(&object) != vxPrefabPool::SpawnState::Unknown)
            ++counts[object.Name().substr(0, object.Name().find(" ("))];
        for (const auto& child : object.Children()) CountPooled(*child, counts);
    }

    int Draw(int count) { return static_cast<int>(m_random() % static_cast<unsigned>(count)); }

    // Skips the characters and the team, because the cameras move from one to the other, the overlays,
    // because a lesson loads its own, and the camera, because it carries the weather unless the run ends in a
    // tunnel.
    static std::size_t CountUnpooled(Object& object) {
        if (object.Get<vxPrefabPool>() || object.Get<Track>() || object.Get<ScenicSegment>() ||
            object.Get<Character>() || object.Get<Team>() || object.Get<SkyboxController>() ||
            object.Get<OverlayPage>() || object.Get<Camera>())
            return 0;
        std::size_t count = 1;
        for (const auto& child : object.Children()) count += CountUnpooled(*child);
        return count;
    }

    // Gaps are too rare for chance alone, so this steers towards one, and then dashes, jumps too early,
    // changes lanes at its edge, perhaps back again, or runs on.
    void RunTowardsGap() {
        if (Movement().CurrentState() != State::Running || !RoadAhead::RunsAlongZ(Runner())) return;
        const RoadAhead road(Runner());
        const float z = Runner().CurrentPosition().z;
        const int ownLane = static_cast<int>(*Runner().CurrentLane());
        for (const int lane : {ownLane, 0, 1, 2}) {
            if (!road.HasGap(lane, z + 12, z + 25)) continue;
            if (lane != ownLane) return Swipe(lane < ownLane ? Direction::Left : Direction::Right);
            const int way = Draw(4);
            if (way == 0) Dashing::Instance()->RequestInstantDash();
            float distance = 0;
            while (!road.HasGap(lane, z, z + distance)) ++distance;
            const double secondsToGap = distance / Runner().CurrentActualSpeed();
            if (way == 1) {
                RunFor(secondsToGap - 0.8f * Runner().JumpTimeLength());
                Swipe(Direction::Up);
            }
            if (way == 2) {
                RunFor(std::max(secondsToGap - Draw(20) / 60.0, 0.0));
                const bool isLeft = Draw(2);
                Swipe(isLeft ? Direction::Left : Direction::Right);
                RunFor(Draw(12) / 60.0);
                if (Draw(2)) Swipe(isLeft ? Direction::Right : Direction::Left);
            }
            return RunFor(1.5);
        }
    }

    // Faults hide where the ground or the movement changes: just before the end of a segment, or after the
    // beginning of a new movement.
    void RunToWorstMoment() {
        const State state = Movement().CurrentState();
        const float distance = Draw(40) / 10.0f;
        const double end = Time::Real() + 1;
        while (Time::Real() < end && GameFlow::RunInProgress() && Movement().CurrentState() == state) {
            const TrackPiece* piece = Runner().CurrentPiece();
            const BaseSpline* path = piece ? piece->Spline() : nullptr;
            if (path && (1 - Runner().CurrentSegmentProgression()) * path->TotalLength() < distance) break;
            RunFrame();
        }
    }

    // Pauses in one of three ways, perhaps again during the countdown, and then resumes or quits.
    void Interrupt() {
        do {
            const int way = Draw(3);
            if (way == 0 && IsVisible("pause")) Tap("pause");
            if (way == 1) Back();
            SetHidden(way == 2);
            RunFor(0.1);
            SetHidden(false);
            WaitForPages();
            if (IsVisible("quit") && Draw(4) == 0) {
                TapAndWait("quit");
                if (IsVisible("confirmQuit")) Tap("confirmQuit"); // in a live event
                return;
            }
            if (IsVisible("resume")) Draw(2) ? Tap("resume") : Back();
            RunFor(Draw(120) / 60.0);
        } while (GameFlow::RunInProgress() && Draw(3) == 0);
        RunUntil([] { return !PauseSystem::Instance()->IsPaused(); });
    }

    std::mt19937 m_random{static_cast<unsigned>(GTEST_FLAG_GET(random_seed))};
};

// ZEPHRUN_SOAK_MINUTES=30 makes this the long soak.
// --gtest_random_seed or GTEST_RANDOM_SEED gives it another course.
TEST_F(LongPlay, RandomInputCausesNoErrorAndLeavesNothingBehind) {
    const char* minutes = std::getenv("ZEPHRUN_SOAK_MINUTES");
    const double seconds = 60 * ParseNumber<double>(minutes ? minutes : "").value_or(1.5);
    Start();
    auto& watcher = Object::Make("watcher").Add<RunWatcher>();
    for (const char* companion : {"mercy", "loop", "thrift"}) EquipSprite(companion, SpriteType::Durable, 7);
    Autopilot autopilot(*this);
    std::map<std::string, Counts> objectsByZone;
    Counts pooledAtHalfTime;
    int runs = 0;
    const bool isLong = seconds >= 30 * 60;
    const double end = Time::Real() + seconds;
    for (; Time::Real() < end || runs < 3; ++runs) {
        if (Time::Real() < end - seconds / 2) pooledAtHalfTime = CountPooledObjects();
        ChangeFrameRate();
        const bool isReckless = runs % 2 == 0;
        SetTeamForRun(runs);
        SetPremiumRings(isLong && !isReckless ? 1000 : 7); // for many revives, or two
        SetReviveChoice(runs % 4 < 3 ? ReviveChoice::Pay : ReviveChoice::GiveUp);
        const bool isBossRun = runs % 8 == 5;
        if (isBossRun) {
            StartEventRun(MakeEventWith("boss", "vorbek"));
        } else {
            if (runs % 8 == 3) RepeatLessons();
            StartRun();
        }
        // A reckless player seldom gets far, so the runs begin at every difficulty.
        TrackResourcesManager::Instance()->GetSpeedDescriptor()->SetProgressToLevel(runs % 10, true);
        // Revives can make a run long, but it must always get further.
        double lastAdvance = Time::Real();
        for (float distance = 0; GameFlow::RunInProgress();) {
            const float last = std::exchange(distance, GetStat(Stat::DistanceRun_Run));
            if (distance != last) lastAdvance = Time::Real();
            ASSERT_LT(Time::Real(), lastAdvance + 600) << "the run is stuck: " << ScreenText();
            ActAtRandom(autopilot, isReckless);
        }
        WaitForResults();
        RunFor(5);
        ASSERT_EQ(TakeErrors(), std::vector<std::string>{}) << "in run " << runs;
        ASSERT_EQ(FindStrays(), std::vector<std::string>{}) << "in run " << runs;
        if (isBossRun) { // ends on the page of the live event
            TapAndWait("continue");
            while (!IsVisible("start")) BackAndWait();
            continue;
        }
        const std::string& zone = TrackResourcesManager::Instance()->CurrentZoneID();
        Counts& objects = objectsByZone.emplace(zone, CountUnpooledObjects()).first->second;
        for (const auto& [root, count] : CountUnpooledObjects())
            ASSERT_EQ(count, objects[root]) << root << " in run " << runs;
    }
    EXPECT_TRUE(watcher.Report().empty()) << "with the seed " << GTEST_FLAG_GET(random_seed) << ":\n"
                                          << watcher.Report();
    RecordProperty("runs", runs);
    RecordProperty("minutes", static_cast<int>(Time::Real() / 60));
    if (!isLong) return;
    // The pools for rare objects may still grow a little, but a leak would double them.
    for (const auto& [pool, count] : CountPooledObjects())
        EXPECT_LE(count, pooledAtHalfTime[pool] * 3 / 2 + 4) << pool;
}

TEST_F(LongPlay, TheAutopilotRunsUnhurtThroughTheJoinsOfRandomSections) {
    Start();
    StartRun();
    PlayUnhurt([] {});
    EXPECT_GT(GetStat(Stat::DistanceRun_Run), 10 * UnhurtSeconds);
}

TEST_F(LongPlay, AtFullSpeedTheAutopilotIsNotHurtAfterItsDashes) {
    Start();
    StartRun();
    TrackResourcesManager::Instance()->GetSpeedDescriptor()->SetProgressToLevel(9, true);
    double lastDash = 0;
    PlayUnhurt([&] {
        // In between, it is out of the road that the end of the dash has cleared.
        if (Dashing::IsDashing()) lastDash = Time::Scaled();
        if (Time::Scaled() > lastDash + 4) Dashing::Instance()->RequestInstantDash();
    });
    EXPECT_GT(GetStat(Stat::UsedDash_Run), UnhurtSeconds / 15);
}

TEST_F(LongPlay, TheRingsAndTheBestScoreAreBankedInOneTransactionAndSurviveARestart) {
    SetSetting("gameServer.host", "none"); // an upload would take the transactions from the list
    Start();
    StartRun();
    const int32_t ringsBefore = PlayerState::Instance()->Rings;
    Autopilot(*this).PlayUntil([] { return Score().CurrentHeldRings() >= 10; });
    Movement().ForceDeath();
    WaitForResults();
    const auto rings = static_cast<int32_t>(GetStat(Stat::RingsCollected_Run));
    const int64_t score = Score().GetTotalScore();

    const auto transactions = PlayerStateManager::Instance()->PlayerStateDataTransactions();
    ASSERT_EQ(std::ranges::count(transactions, "End of Run", &PlayerStateDataTransaction::m_transactionName),
              1);
    const auto end =
        std::ranges::find(transactions, "End of Run", &PlayerStateDataTransaction::m_transactionName);
    EXPECT_EQ(end->m_goldRingsDelta, rings);
    EXPECT_EQ(end->m_hiScore.value().m_score, score);

    Restart();
    EXPECT_EQ(PlayerState::Instance()->Rings, ringsBefore + rings);
    EXPECT_EQ(PlayerState::Instance()->BestScore, score);
}

} // namespace
