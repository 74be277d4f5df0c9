#include "content/placeables/Splitter.h"
#include "content/scoring/Dashing.h"
#include "core/events/PQEventDispatch.h"
#include "platform/text/Format.h"
#include "shell/flow/PauseSystem.h"
#include "tests/RunTest.h"
#include "tests/track/AuthoredObject.h"
#include "track/builder/TracksManager.h"

namespace {

using namespace Zephrun;

class TunnelEventLog : public Component {
    REFLECTED
public:
    std::string Events;

private:
    void Event_StartBankRings() { Events += "bank "; }
    void Event_EnterTunnel() { Events += "enter "; }
    void Event_StartTeamSwap() { Events += "swap "; }
    void Event_ExitTunnel() { Events += "exit "; }
};
DESCRIBE(TunnelEventLog, Component, Event_StartBankRings, Event_EnterTunnel, Event_StartTeamSwap,
         Event_ExitTunnel)

// Runs a team of two along a plain road with the test's junctions. The team does not swap.
class Junctions : public RunTest {
protected:
    using Lane = TrackPiece::Lane;
    static constexpr float Speed = 26;
    static constexpr float Never = 1000;
    static constexpr std::string_view Left = "<use template='track/fork_left'/>";
    static constexpr std::string_view Right = "<use template='track/fork_right'/>";
    static constexpr std::string_view Split = "<use template='track/fork_split'/>";
    static constexpr std::string_view Exit =
        "<section name='Exit' m_difficultyMax='10' m_isTunnelExit='true'><segment name='Exit-'/></section>";

    static std::string Section(std::string_view segments) {
        return Format("<section>{0}</section>", segments);
    }
    void StartWith(const std::string& junctions, std::string_view onRequest = Exit, float interval = 1,
                   Courier partner = Courier::Fenlo) {
        ReplaceData("Track/Junctions.xml", "<object>" + junctions + "</object>");
        ReplaceData("Track/Main.xml",
                    "<object><section m_difficultyMax='10'><segment name='Plain-'/></section>" +
                        std::string(onRequest) + "</object>");
        Start();
        SetTeam(partner, Courier::Velko, Courier::None);
        SetJunctionInterval(interval);
        SetRunSpeed(Speed);
        StartRun();
        PQEventDispatch::UnregisterInterest(EventNames::StartTeamSwap, Team::Instance());
        m_log = &Object::Make("log").Add<TunnelEventLog>();
        PQEventDispatch::RegisterInterest(EventNames::StartBankRings, m_log.Get());
        PQEventDispatch::RegisterInterest(EventNames::EnterTunnel, m_log.Get());
        PQEventDispatch::RegisterInterest(EventNames::StartTeamSwap, m_log.Get());
        PQEventDispatch::RegisterInterest(EventNames::ExitTunnel, m_log.Get());
    }

    // The interval applies from the next junction on, which is the first.
    void StartWithOne(std::string_view segments, std::string_view onRequest = Exit) {
        StartWith(Section(segments), onRequest);
        SetJunctionInterval(Never);
    }

    static TracksManager& Builder() { return *TracksManager::Instance(); }
    static Track& MainTrack() { return *Builder().GetTrack(Track::Type::Main); }
    static TrackSegment& Segment() { return *Runner().CurrentSegment(); }
    static bool IsInTunnel() { return Segment().SegmentType() == TrackSegment::Type::Tunnel; }

    void SteerTo(Lane lane) {
        if (lane != Lane::Middle) Swipe(lane == Lane::Left ? Direction::Left : Direction::Right);
    }
    // Runs until a fork is at most this far ahead.
    void RunToFork(float distance) {
        RunUntil([&] {
            const TrackSegment* next = MainTrack().GetNextSegment(&Segment());
            return next && next->IsFork() &&
                   next->Owner().Position().z - Runner().CurrentPosition().z <= distance;
        });
    }
    void RunPastFork() {
        RunUntil([] { return Segment().IsFork(); });
        const TrackSegment* fork = &Segment();
        RunUntil([&] { return Runner().CurrentSegment() != fork; });
        ASSERT_TRUE(Runner().CurrentSegment());
    }
    void RunIntoTunnel() {
        SteerTo(Lane::Right);
        RunUntil([&] { return m_log->Events.ends_with("swap "); });
    }
    // Returns one letter for each segment that is laid meanwhile.
    std::string RecordRoad(double seconds) {
        std::string road;
        int laid = MainTrack().TrackLength();
        for (int frame = 0; frame < seconds * 60; ++frame) {
            RunFrame();
            if (std::exchange(laid, MainTrack().TrackLength()) == MainTrack().TrackLength()) continue;
            road += "---LRS3Tg"[static_cast<int>(MainTrack().GetLastSegment()->SegmentType())];
        }
        return road;
    }

    Ref<TunnelEventLog> m_log;
};

// --- Forks ---

struct ForkCase {
    const char* Name;
    std::string_view Segments;
    TrackPiece::Lane Lane;
    float TunnelDirection; // along x; 0 if the runner stays on the road
};

class Forks : public Junctions, public testing::WithParamInterface<ForkCase> {};

TEST_P(Forks, LeadIntoATunnelOnlyFromASideBranchAndCountOnce) {
    const ForkCase& fork = GetParam();
    StartWithOne(fork.Segments);
    SteerTo(fork.Lane);
    RunPastFork();
    RunFor(0.7);
    EXPECT_EQ(GetStat(Stat::Junctions_Run), 1);
    EXPECT_NEAR(Runner().Owner().Forward().x, fork.TunnelDirection, 0.01f);
    EXPECT_EQ(m_log->Events, fork.TunnelDirection != 0 ? "bank enter swap " : "");
    EXPECT_EQ(Runner().CurrentLane(), fork.TunnelDirection != 0 ? Lane::Middle : fork.Lane);
}

INSTANTIATE_TEST_SUITE_P(
    Junctions, Forks,
    testing::Values(ForkCase{"Left", "<use template='track/fork_left'/>", TrackPiece::Lane::Left, -1},
                    ForkCase{"OppositeLane", "<use template='track/fork_left'/>", TrackPiece::Lane::Right, 0},
                    ForkCase{"Split", "<use template='track/fork_split'/>", TrackPiece::Lane::Right, 1},
                    ForkCase{"FlaggedMiddleLane",
                             "<segment m_type='Fork3' Lanes='TurnLeft, Straight, TurnRight' "
                             "m_goingToTunnels='Left, Middle, Right'/>",
                             TrackPiece::Lane::Middle, 0}),
    [](const auto& info) { return info.param.Name; });

TEST_F(Junctions, ARunnerReachesTheTunnelSmoothlyWhateverItDoesAtTheFork) {
    const std::string splitter =
        "<segment><use template='track/splitter' m_lane='Middle' Distance='27'/></segment>";
    StartWithOne(splitter + std::string(Split));
    const auto swipeOnTheCurve = [&](Lane lane, Direction direction) {
        SteerTo(lane);
        RunUntil([] { return Segment().IsFork() && Runner().CurrentSegmentProgression() > 0.45f; });
        Swipe(direction);
    };
    const std::pair<const char*, std::function<void()>> cases[] = {
        {"changing lanes at the splitter", [] {}},
        {"jumping at the splitter", [&] { RunToFork(13), Swipe(Direction::Up); }},
        {"dodging the splitter late", [&] { RunToFork(6), Swipe(Direction::Left); }},
        {"running into the splitter", [&] { SteerTo(Lane::Right), RunToFork(8), Swipe(Direction::Left); }},
        {"swiping back", [&] { swipeOnTheCurve(Lane::Right, Direction::Left); }},
        {"jumping", [&] { swipeOnTheCurve(Lane::Left, Direction::Up); }},
        {"rolling", [&] { swipeOnTheCurve(Lane::Right, Direction::Down); }},
        {"dashing", [&] { RunToFork(25), Dashing::Instance()->RequestInstantDash(); }}};
    for (const auto& [name, approach] : cases) {
        SCOPED_TRACE(name);
        approach();
        RunUntil([] { return Segment().IsFork(); });
        m_log->Events.clear();
        glm::vec3 before = Runner().CurrentPosition();
        RunUntil(
            [&] {
                const float step = glm::distance(std::exchange(before, Runner().CurrentPosition()),
                                                 Runner().CurrentPosition());
                EXPECT_LT(step, 1.3f * Runner().CurrentActualSpeed() / 60 + 0.2f);
                return m_log->Events.ends_with("swap ");
            },
            3);
        const glm::vec3 inTunnel = Segment().Owner().PointToLocal(Runner().CurrentPosition());
        EXPECT_NEAR(inTunnel.x, 0, 0.05f);
        EXPECT_NEAR(inTunnel.z, 15, 1.5f);

        SetJunctionInterval(0.1f);
        Builder().GenerateTunnelExit(Segment(), Courier::None);
        RunUntil([] { return !IsInTunnel(); });
        SetJunctionInterval(Never);
    }
}

TEST_F(Junctions, ARunnerWhomTheSplitterPushesAsidePassesBesideItsSign) {
    StartWithOne("<segment><use template='track/splitter' m_lane='Middle' Distance='27'/></segment>" +
                 std::string(Split));
    RunToFork(25);
    Dashing::Instance()->RequestInstantDash(); // the fastest runner has the least time to get out of the way
    const Object& sign = *Scenes::FindFirst<Splitter>()->Owner().FindDescendant("sign");
    float nearest = 10;
    RunUntil([&] {
        const glm::vec3 offset = sign.Position() - Runner().CurrentPosition();
        nearest = std::min(nearest, glm::length(glm::vec2(offset.x, offset.z)));
        return offset.z < -2;
    });
    EXPECT_GT(nearest, 0.5f);
}

// Each item of a segment takes a frame to place, and a top-up begins where the fork is due.
TEST_F(Junctions, TheTunnelIsLaidInTimeWhileTheBuilderIsBusy) {
    std::string crowded = "<segment name='Crowded-'>";
    for (int i = 0; i < 40; ++i) crowded += "<obstacle m_type='Low' m_lane='Left'/>";
    StartWithOne(Right);
    SteerTo(Lane::Right);
    RunToFork(10);
    Builder()
        .GetTrackGenerator(Track::Type::Main)
        ->SetGenerationToSpecific(*ReadXmlTemplate(Section(crowded + "</segment>")).Get<TemplateSection>(), 1,
                                  true);
    SetRunSpeed(40);
    RunPastFork();
    EXPECT_TRUE(IsInTunnel());
}

// --- Timers ---

TEST_F(Junctions, ComeAtTheirIntervalWithOneSectionOfGroundRailsBetweenThem) {
    StartWith(Section(Split),
              "<section m_difficultyMax='10' m_isGroundRails='true'><segment m_type='Rail'/></section>", 34);
    std::string road = RecordRoad(74);
    EXPECT_NEAR(static_cast<float>(road.rfind('S') - road.find('S')), 34 * Speed / 30, 1.5f) << road;
    std::erase(road, '-');
    EXPECT_EQ(road, "gSgS");
}

TEST_F(Junctions, DoNotComeForASingleRunner) {
    StartWith(Section(Split), Exit, 2, Courier::None);
    EXPECT_EQ(RecordRoad(12).find('S'), std::string::npos);
    EXPECT_LT(Runner().CurrentPosition().z, 150) << "the world still moves to the origin";
}

TEST_F(Junctions, ASplitForkIsForcedAfterThreeOthers) {
    std::string sections = Section(Split);
    for (int i = 0; i < 100; ++i) sections += Section(Left);
    StartWith(sections);
    std::string road = RecordRoad(24);
    std::erase(road, '-');
    EXPECT_EQ(road.substr(0, 8), "LLLSLLLS");
}

TEST_F(Junctions, AreLaidWholeEvenIfTheNextIsDue) {
    StartWith(Section("<segment/><segment/><segment/>" + std::string(Split)));
    EXPECT_NE(RecordRoad(14).find('S'), std::string::npos);
}

TEST_F(Junctions, AnEmptyListIsReportedOnce) {
    StartWith("");
    EXPECT_EQ(RecordRoad(6), "-----");
    EXPECT_EQ(TakeErrors(), std::vector<std::string>{"There is no junction"});
}

// --- Tunnels ---

TEST_F(Junctions, ATunnelGoesOnUntilItsExitIsRequested) {
    StartWithOne(Right);
    RunIntoTunnel();
    SetJunctionInterval(1);
    EXPECT_EQ(RecordRoad(5).find_first_not_of('T'), std::string::npos) << "no junction comes in a tunnel";

    // A character without a tutorial section gets the ordinary exit.
    Builder().GenerateTunnelExit(Segment(), Courier::Wyndie);
    EXPECT_EQ(Builder().NumberOfSegmentsAheadOnMainTrack(Segment()), 3);
    RunUntil([] { return !IsInTunnel(); }, 5);
    RunFrame();
    EXPECT_TRUE(Segment().Name().ends_with("-Exit")) << Segment().Name();
    EXPECT_EQ(m_log->Events, "bank enter swap exit ");
}

TEST_F(Junctions, AJunctionThatIsDueOnTheForkDoesNotReplaceTheTunnel) {
    StartWith(Section(Split), Exit, 0);
    RunIntoTunnel();
    EXPECT_EQ(RecordRoad(3).find_first_not_of('T'), std::string::npos);
}

TEST_F(Junctions, ARunThatEndsOnABranchLeavesNoTunnelForTheNext) {
    StartWithOne(Right);
    SteerTo(Lane::Right);
    RunUntil([&] { return m_log->Events == "bank "; });
    PauseSystem::Instance()->RequestQuit();
    WaitForResults();
    StartRun();
    EXPECT_EQ(RecordRoad(3).find_first_not_of('-'), std::string::npos);
    EXPECT_EQ(m_log->Events, "bank ");
}

TEST_F(Junctions, RailsBeyondTheForkGoWithTheZone) {
    StartWithOne(std::string(Right) +
                 "<segment><use template='track/rails_spring' m_lane='Left'/></segment>");
    const Track& rails = *Builder().GetTrack(Track::Type::Rails);
    RunIntoTunnel();
    ASSERT_FALSE(rails.Segments().empty());
    PQEventDispatch::GenerateEvent(EventNames::ChangeZone);
    RunUntil([] { return !Builder().IsLoading(); });
    Builder().GenerateTunnelExit(Segment(), Courier::None);
    RunUntil([] { return !IsInTunnel(); });
    EXPECT_TRUE(rails.Segments().empty());
    EXPECT_TRUE(Builder().CanSpawnRail());
}

TEST_F(Junctions, ATunnelEndsEvenWithoutAnExitSection) {
    StartWithOne(Right, "");
    RunIntoTunnel();
    Builder().GenerateTunnelExit(Segment(), Courier::None);
    RunUntil([] { return !IsInTunnel(); }, 10);
    EXPECT_EQ(TakeErrors(), std::vector<std::string>{"There is no tunnel exit at difficulty 1"});
}

} // namespace
