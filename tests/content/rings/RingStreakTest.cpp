/*
 * Checks where rings are laid along the road and which of them a runner collects. The layout tests
 * build a road, wait until the tracks are ready and read the ring positions before any run has
 * started. The collection tests run along the road and compare the rings held, the dash charge and
 * the statistics with the number of rings laid. Rings stand 2.5 apart in the plain rows, so most
 * expected numbers follow from a row's length and from how often its section has come round.
 */
#include "tests/RunTest.h"

#include "content/abilities/Magnetizer.h"
#include "content/rings/LightWeightRingStreak.h"
#include "content/rings/Settings.h"
#include "content/scoring/Dashing.h"
#include "platform/objects/Scene.h"
#include "shell/flow/GameFlow.h"
#include "tests/platform/EngineTest.h"
#include "track/builder/TracksManager.h"
#include "track/supply/TrackResourcesManager.h"

namespace {

using namespace Zephrun;

// --- Layouts, before a run: the speed is that of the ladder's start ---

class RingLayout : public RunTest {
protected:
    // Returns the rings of the first streak, relative to the start of the segments.
    std::vector<glm::vec3> FirstStreak() {
        // Searches for the active streak nearest to the start; the road must contain at least one.
        const LightWeightRingStreak* first = nullptr;
        for (const LightWeightRingStreak* streak : Scenes::FindAll<LightWeightRingStreak>()) {
            if (!streak->Owner().IsActiveInHierarchy()) continue;
            if (!first || streak->Owner().Position().z < first->Owner().Position().z) first = streak;
        }
        std::vector<glm::vec3> rings;
        // Takes off the start of the road, so that the results can be compared with the distances
        // written in the segments.
        for (const Ring& ring : first->Rings()) rings.push_back(ring.Position() - glm::vec3(0, 0, RoadStart));
        return rings;
    }
    // The road has to be set before the start. No run begins here, so the rings are laid for the
    // starting speed of 14.
    std::vector<glm::vec3> LayOut(const std::string& segments) {
        SetRoad(segments);
        Start();
        RunUntil([] { return TracksManager::Instance()->IsReadyForRun(); });
        return FirstStreak();
    }
};

struct LiftCase {
    const char* Name;
    const char* NextSegment;
    bool IsLifted;
};
class RingLift : public RingLayout, public testing::WithParamInterface<LiftCase> {};

// The streak begins one segment before what it crosses, so it must be laid out a second time.
TEST_P(RingLift, ArcsOnlyOverWhatMustBeJumped) {
    // The row runs from 25 to 55, and 30 divided by 2.5 gives 12 steps and 13 rings. What it
    // crosses lies at 45, right under ring 8, for an obstacle at 15 as well as for the middle of a
    // gap.
    const std::vector<glm::vec3> rings = LayOut(
        R"(<segment name="A-1"><use template="track/rings" m_lane="Left" Distance="25" Length="30"/></segment>)" +
        std::string(GetParam().NextSegment));
    ASSERT_EQ(rings.size(), 13u);
    const float height = Settings::Offset();
    const float lift = GetParam().IsLifted ? 2 : 0;
    EXPECT_NEAR(glm::distance(rings[0], glm::vec3(-1.6f, height, 25)), 0, 0.001f);
    EXPECT_NEAR(rings[8].y, height + lift, 0.001f);
    // Ring 6 is 5 before the top of a parabola that reaches 14 * 0.7 = 9.8 to each side. Its share
    // of the lift is 1 - (5 / 9.8)^2, about 0.74, so it is raised by about 1.48 of the full 2.
    EXPECT_NEAR(rings[6].y, height + lift * (1 - std::pow(5 / (14 * 0.7f), 2.0f)), 0.001f);
}

// The last case lies at 30 + 26 = 56, just beyond the last ring at 55, and must not lift the row
// although it is in the same lane.
INSTANTIATE_TEST_SUITE_P(
    , RingLift,
    testing::Values(
        LiftCase{"Block",
                 R"(<segment name="B-1"><obstacle m_type="Block" m_lane="Left" Distance="15"/></segment>)",
                 true},
        LiftCase{"Gap", R"(<segment name="B-1" Lanes="Gap, Straight, Straight"/>)", true},
        LiftCase{"Medium",
                 R"(<segment name="B-1"><obstacle m_type="Medium" m_lane="Left" Distance="15"/></segment>)",
                 false},
        LiftCase{"OtherLane",
                 R"(<segment name="B-1"><obstacle m_type="Low" m_lane="Middle" Distance="15"/></segment>)",
                 false},
        LiftCase{"PastTheEnd",
                 R"(<segment name="B-1"><obstacle m_type="Low" m_lane="Left" Distance="26"/></segment>)",
                 false}),
    [](const auto& test) { return test.param.Name; });

TEST_F(RingLayout, TetherRingsSwingBelowTheMiddleLane) {
    // The x and y of the position are deliberately off the middle lane: the rings must still hang
    // round its centre line, and just the 5 along the road counts.
    const std::vector<glm::vec3> rings = LayOut(R"(<segment name="A-1">
        <use template="track/tether_rings" position="1 1 5" m_ringSpacing="10" m_beamStartAngle="-30" m_beamEndAngle="30"/>
        </segment>)");
    ASSERT_EQ(rings.size(), 3u);
    const float hanging = -rings[1].y;
    EXPECT_GT(hanging, 1);
    EXPECT_NEAR(rings[1].x, 0, 0.01f);
    // At 30 degrees the sine is one half, so the outer rings are half the hanging length to the
    // side.
    EXPECT_NEAR(rings[0].x, -hanging / 2, 0.01f);
    EXPECT_NEAR(rings[2].x, hanging / 2, 0.01f);
    // The third ring follows the first, at 5, by two spacings of 10.
    EXPECT_NEAR(rings[2].z, 25, 0.2f);
}

// A single ring leaves no span over which the angles could be spread, so the start angle has to
// apply as it is.
TEST_F(RingLayout, ASingleTetherRingHangsAtTheStartAngle) {
    const std::vector<glm::vec3> rings = LayOut(R"(<segment name="A-1">
        <use template="track/tether_rings" Distance="5" Length="0" m_beamStartAngle="-30" m_beamEndAngle="30"/></segment>)");
    ASSERT_EQ(rings.size(), 1u);
    EXPECT_NEAR(glm::degrees(std::atan2(rings[0].x, -rings[0].y)), -30, 0.01f);
}

// These rings are laid before the runner has a speed.
TEST_F(RingLayout, ASpringJumpCollectsItsWholeArc) {
    const std::vector<glm::vec3> rings = LayOut(R"(<segment name="A-1">
        <use template="track/spring" m_lane="Middle" Distance="5"/>
        <use template="track/spring_rings" m_lane="Middle" Distance="5" m_ownerSpring="spring" m_springArcRingCount="10"/>
        </segment><segment name="A-2"/>)");
    ASSERT_EQ(rings.size(), 10u);
    // The arc fits one speed. The run must have the speed for which the rings were laid, or the
    // jump would leave their path.
    SetRunSpeed(14);
    StartRun();
    // The highest ring is level with the top of the jump, measured from the first ring.
    EXPECT_NEAR(rings[5].y - rings[0].y, Runner().SpringJumpHeight(), 0.01f);
    RunTo(45);
    EXPECT_EQ(Score().CurrentHeldRings(), 10);
}

TEST_F(RingLayout, TheStartOfARunDoesNotDependOnTheLastRunsSpeed) {
    const std::vector<glm::vec3> rings = LayOut(R"(<segment name="A-1">
        <use template="track/spring" m_lane="Left" Distance="5"/>
        <use template="track/spring_rings" m_lane="Left" Distance="5" m_ownerSpring="spring"/>
        </segment><segment name="A-2"><use template="track/tether_power_up" m_lane="Right" Distance="5"/></segment>)");
    EquipSprite("clover"); // makes the tether certain
    StartRun();
    // Raises the speed far above that of the start, so that a value carried over into the next run
    // would show in the layout.
    TrackResourcesManager::Instance()->GetSpeedDescriptor()->SetProgressToLevel(9, true);
    RunFor(1);
    GameFlow::EndRun("End of Run", GameFlow::EndReason::Cancelled);
    WaitForResults();
    StartRun();
    // The last ring of the arc is compared because a wrong speed shifts it the most.
    EXPECT_NEAR(glm::distance(FirstStreak().back(), rings.back()), 0, 0.01f);
    const float boarding = 14 * (Runner().GrapplexLaunchTime() + Runner().GrapplexInitialPullTime());
    const Track& beam = *TracksManager::Instance()->GetTrack(Track::Type::Grapplex);
    // The tether stands 5 into the second segment, at 35. The beam begins later by the distance
    // run at 14 a second while the runner launches and is pulled up.
    EXPECT_NEAR(beam.Owner().Position().z, RoadStart + 35 + boarding, 0.01f);
}

// --- Collection ---

using RingCollection = RunTest;

// Lays nine rings in the middle from 5 to 25, three on the left and three orbs on the right, since
// orbs stand closer together than rings. The section is 90 long.
constexpr std::string_view ThreeRows = R"(<segment name="A-1">
    <use template="track/rings" m_lane="Middle" Distance="5"/>
    <use template="track/rings" m_lane="Left" Distance="5" Length="5"/>
    <use template="track/orbs" m_lane="Right" Distance="5" Length="2.5"/>
    </segment><segment name="A-2"/><segment name="A-3"/>)";

using RingRecord = EngineTest;

// The expected values fit a sphere round the middle of the path with half its length as the
// radius: on a path of 10, a ring 4.9 to the side is taken and one at 5.1 is not. Without any path
// a ring 0.89 away still counts, so there is a smallest reach too.
TEST_F(RingRecord, IsCollectedOnThePathOrWithinReach) {
    const struct {
        glm::vec3 Ring; // relative to the raised path, which ends at the origin
        float PathLength;
        bool IsCollected;
    } cases[] = {{{0.5f, 0, -5}, 10, true}, {{4.9f, 0, -5}, 10, true}, {{5.1f, 0, -5}, 10, false},
                 {{0, 0, 0.89f}, 0, true},  {{1, 0, 0}, 0.2f, false},  {{0, 0, -11}, 10, false}};
    for (const auto& [position, length, isCollected] : cases) {
        Ring ring(Ring::Type::Green, position + glm::vec3(0, Settings::Offset(), 0), {0, 1, 0}, glm::vec3(0));
        EXPECT_EQ(ring.CheckCollection({0, 0, -length}, glm::vec3(0)), isCollected)
            << position.x << " " << position.z;
        // A collected ring turns inactive, so it cannot be taken a second time.
        EXPECT_EQ(ring.Active(), !isCollected);
    }
}

TEST_F(RingCollection, TakesTheOwnLaneAtHighSpeedAndCountsTheRestAsMissed) {
    StartOn(ThreeRows);
    SetRunSpeed(60);
    SetFrameRate(24); // 2.5 a frame, more than a ring's reach on both sides
    RunTo(80);
    EXPECT_EQ(Score().CurrentHeldRings(), 9);
    // The six passed in the side lanes are not missed yet; they are counted once their segment is
    // removed, as the check at 160 shows.
    EXPECT_EQ(GetStat(Stat::RingsMissedAprox_Run), 0);
    // The second copy of the section has its own rings, and by now the first copy is gone.
    RunTo(160);
    EXPECT_EQ(Score().CurrentHeldRings(), 18);
    EXPECT_EQ(GetStat(Stat::RingsMissedAprox_Run), 6);
}

struct RevivalCase {
    const char* Name;
    const char* SecondSegment; // what kills the runner at the top of the rings' arc
};
class RingsAfterRevival : public RunTest, public testing::WithParamInterface<RevivalCase> {};

TEST_P(RingsAfterRevival, LieOnTheRoadAndThoseOnTheWayAreNotCollected) {
    SetReviveChoice(ReviveChoice::Pay);
    StartOn(std::string(
                R"(<segment name="A-1"><use template="track/rings" m_lane="Left" Distance="27" Length="35"/>
        <use template="track/rings" m_lane="Middle" Distance="27" Length="35"/></segment>)") +
            GetParam().SecondSegment + R"(<segment name="A-3"/><segment name="A-4"/>)");
    // The choice to pay needs a balance, which has to be there before the runner dies.
    SetPremiumRings(10);
    RunUntil([] { return Movement().IsDeadState(); });
    int expected = Score().CurrentHeldRings();
    RunUntil([] { return !Movement().IsDeadState() && !Movement().IsResurrecting(); });
    // Adds the rings still ahead when control returns, counting back from the last one at 62. If
    // that happened at 50, those at 62, 59.5, 57, 54.5 and 52 would make five. Rings passed
    // between the death and this moment stay uncounted.
    for (float ring = 62; ring > Distance(); ring -= 2.5f) ++expected;
    // These rings were laid in an arc over the obstacle. The runner now stays on the ground, so
    // the total is reached only if they have come down to the road.
    RunTo(70);
    EXPECT_EQ(Score().CurrentHeldRings(), expected);
}

INSTANTIATE_TEST_SUITE_P(
    , RingsAfterRevival,
    testing::Values(
        RevivalCase{"Gap", R"(<segment name="A-2" Lanes="Straight, Gap, Straight"/>)"},
        RevivalCase{
            "Block",
            R"(<segment name="A-2"><obstacle m_type="Block" m_lane="Middle" Distance="15"/></segment>)"}),
    [](const auto& test) { return test.param.Name; });

TEST_F(RingCollection, OrbsChargeTheDashAndCountAsRingsDuringIt) {
    StartOn(
        R"(<segment name="A-1"><use template="track/orbs" m_lane="Middle" Distance="15" Length="5"/></segment>)");
    RunTo(25);
    Dashing& dashing = *Dashing::Instance();
    // Progress is a fraction of the limit, so it is multiplied back into charge before it is
    // compared with six orbs.
    EXPECT_FLOAT_EQ(dashing.GetChargeProgress() * Dashing::ChargeLimit, 6 * Runner().DashingChargePerRing());
    EXPECT_EQ(Score().CurrentHeldRings(), 0);

    dashing.FillDashMeter();
    RunFrame();
    dashing.RequestDash();
    RunTo(55);
    ASSERT_TRUE(Dashing::IsDashing());
    // The next copy of the row lies from 45 to 50 and is passed while dashing, when its six orbs
    // count as held rings.
    EXPECT_EQ(Score().CurrentHeldRings(), 6);
}

TEST_F(RingCollection, TheMagnetPullsRingsButNoOrbsUntilItEnds) {
    StartOn(ThreeRows);
    // Starts well before the first row, so that the magnet works on all twelve rings.
    RunTo(-20);
    Runner().SetMagnetMode(true, MagneticObject::Rings);
    RunTo(35);
    EXPECT_EQ(Score().CurrentHeldRings(), 12);
    EXPECT_EQ(GetStat(Stat::RingsCollectedWithMagnet_Run), 12);
    EXPECT_EQ(Dashing::Instance()->GetChargeProgress(), 0);

    RunUntil([] { return !Runner().IsInMagnetMode(); });
    // Rings already drawn in when the magnet ends may still arrive; they must be counted before
    // the comparison value is read.
    RunFor(1);
    const int64_t attracted = GetStat(Stat::RingsCollectedWithMagnet_Run);
    // Passes one whole section, so that both ring rows come within range once more.
    RunTo(Distance() + 90);
    EXPECT_EQ(GetStat(Stat::RingsCollectedWithMagnet_Run), attracted);
}

TEST_F(RingCollection, AColumnMagnetTakesEveryTypeButOnlyInItsColumn) {
    StartOn(ThreeRows);
    RunTo(0);
    const glm::vec3 rightLane(1.6f, 0, RoadStart);
    LightWeightRingStreak::MagnetizeRingsAheadAndBehindAtDistanceFromCharacter(
        rightLane, 30, 0.1f, MagneticObject::All, {0, 0, 1}, 1);
    // Stops before the rows begin at 5, where the runner would start to collect the middle rings
    // himself. Any charge by now is due to the magnet.
    RunTo(3);
    EXPECT_FLOAT_EQ(Dashing::Instance()->GetChargeProgress() * Dashing::ChargeLimit,
                    3 * Runner().DashingChargePerRing());
    // The rings in the other two lanes are within the distance of 30 but outside the column.
    EXPECT_EQ(Score().CurrentHeldRings(), 0);
}

TEST_F(RingCollection, AttractedRingsStayNearWhenTheWorldMovesBackToTheOrigin) {
    StartOn(R"(<segment name="A-1"><use template="track/rings" m_lane="Left" Length="27.5"/></segment>)");
    const auto attract = [] {
        LightWeightRingStreak::MagnetizeRingsAtDistanceFromCharacter(Runner().CurrentPosition(), 15, 0.5f,
                                                                     MagneticObject::Rings);
    };
    float previous = Distance();
    int rings = 0;
    RunUntil(
        [&] {
            // The distance falls just when the world is moved back. The exchange returns the value
            // of the previous frame and stores the current one, so the count of rings below stays
            // that of the frame before the move.
            if (Distance() < std::exchange(previous, Distance())) return true;
            rings = Score().CurrentHeldRings();
            // Repeated each frame, so that some rings are in flight whenever the move comes.
            attract();
            return false;
        },
        120);
    RunFrame();
    // Rings that were not moved along with the world could all reach the runner at once or be left
    // far away; the distance check below covers the second case.
    EXPECT_LE(Score().CurrentHeldRings(), rings + 1);
    int flying = 0;
    for (const LightWeightRingStreak* streak : Scenes::FindAll<LightWeightRingStreak>()) {
        for (const Ring& ring : streak->Rings()) {
            if (!streak->Owner().IsActiveInHierarchy() || !ring.Active() || !ring.Magnetized()) continue;
            ++flying;
            EXPECT_LT(glm::distance(ring.Position(), Runner().CurrentPosition()), 15);
        }
    }
    // Without a ring in flight the distance check above would pass without having tested anything.
    EXPECT_GT(flying, 0);
}

} // namespace
