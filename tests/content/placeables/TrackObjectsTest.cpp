/*
 * Runs a courier past enemies, splitters, springs and dash pads and checks both their first use
 * and their reuse from the pool. A test describes a short section of road, which the game repeats,
 * so the same object comes round again at a fixed interval. RunTo and RunFor advance the game to a
 * distance or by a time, and Shown then lists the active objects in track order. The distances in
 * the tests depend on segments 30 long and a starting speed of 14.
 */
#include "tests/RunTest.h"

#include "content/placeables/ContactEffect.h"
#include "content/placeables/Enemy.h"
#include "content/placeables/EnemyAttack.h"
#include "content/placeables/Reference.h"
#include "content/placeables/Splitter.h"
#include "content/placeables/Spring.h"
#include "platform/animation/Animator.h"
#include "platform/objects/Scene.h"
#include "tests/AllocationCount.h"
#include "ui/stacks/OverlaySystem.h"

#include <set>

namespace {

using namespace Zephrun;

class TrackObjects : public RunTest {
protected:
    using Lane = TrackPiece::Lane;

    // Starts on one segment with these objects, followed by a long empty road.
    void StartWith(const std::string& objects) {
        std::string road = "<segment name='A-1'>" + objects + "</segment>";
        // Nine plain segments make the section 300 long, so an object at 10 comes again at 310 and
        // 610.
        for (int i = 0; i < 9; ++i) road += PlainRoad;
        StartOn(road);
    }
    // The active components of this class, nearest to the start first.
    template <class T>
    static std::vector<T*> Shown() {
        std::vector<T*> shown = Scenes::FindAll<T>();
        // The search also returns inactive objects, such as those waiting in a pool for their next
        // use.
        std::erase_if(shown, [](const T* one) { return !one->Owner().IsActiveInHierarchy(); });
        std::ranges::stable_sort(shown, {}, [](const T* one) { return one->Owner().Position().z; });
        return shown;
    }
};

std::vector<Enemy*> Within(const glm::vec3& position, float distance, TrackPiece::Lane lane) {
    // The list starts with a null entry, so a query that appends to it without clearing it first
    // fails the comparisons.
    std::vector<Enemy*> enemies{nullptr};
    Enemy::GetEnemyWithinDistance(position, distance, lane, enemies);
    return enemies;
}

std::vector<Enemy*> WithinArc(const glm::vec3& position, const glm::vec3& direction, float angle,
                              float distance, TrackPiece::Lane lane) {
    std::vector<Enemy*> enemies{nullptr};
    Enemy::GetEnemiesWithinArc(position, direction, angle, distance, lane, enemies);
    return enemies;
}

// Two crabs stand in the middle lane at 10 and 20, with a bee on each side at 14 between them.
TEST_F(TrackObjects, EnemyQueriesFilterByDistanceLaneArcAndKind) {
    StartWith(R"(<use template="track/crab" m_lane="Middle" Distance="10"/>
                 <use template="track/bee" m_lane="Left" Distance="14"/>
                 <use template="track/bee" m_lane="Right" Distance="14"/>
                 <use template="track/crab" m_lane="Middle" Distance="20"/>)");
    const glm::vec3 ahead(0, 0, 1);
    const std::vector<Enemy*> all = Within({0, 0, RoadStart}, 30, Lane::Any);
    ASSERT_EQ(all.size(), 4u);
    Enemy *near = all[0], *left = all[1], *right = all[2], *far = all[3];
    // From this point the near crab is exactly 10 away, which puts it right on the limit in
    // several checks below.
    const glm::vec3 from = near->Owner().Position() - 10.0f * ahead;
    using List = std::vector<Enemy*>;

    // The limit is exclusive here: an enemy at exactly 10 is not within 10. The arc query below
    // includes it at the same distance, even with a zero direction and a zero angle.
    EXPECT_EQ(Within(from, 10, Lane::Any), List{});
    EXPECT_EQ(Within(from, 30, Lane::Right), List{right});
    EXPECT_EQ(WithinArc(from, glm::vec3(0), 0, 10, Lane::Any), List{near});
    // A bee is 1.6 to the side and 14 ahead, about 6.5 degrees off the line. An arc of 6 therefore
    // misses both bees and one of 7 finds them, the angle being measured to each side of the
    // direction.
    EXPECT_EQ(WithinArc(from, ahead, 6, 30, Lane::Any), (List{near, far}));
    EXPECT_EQ(WithinArc(from, ahead, 7, 30, Lane::Any), all);
    EXPECT_EQ(Enemy::GetClosestEnemyOfType(from, 30, Enemy::Kind::Bee, Lane::Any).Found, left); // a tie
    // Seen from 18 further on, the near crab is 8 behind and the far one 2 ahead, so the far one
    // is the closest.
    const Enemy::Closest crab =
        Enemy::GetClosestEnemyOfType(from + 18.0f * ahead, 30, Enemy::Kind::Crab, Lane::Any);
    EXPECT_EQ(crab.Found, far);
    EXPECT_NEAR(crab.Distance, 2, 0.001f);
    // All the crabs are ahead, so an arc that opens backwards finds none even at 90 degrees.
    EXPECT_FALSE(Enemy::GetClosestEnemyOfTypeInArc(from, -ahead, 90, 30, Enemy::Kind::Crab, Lane::Any).Found);

    // Uses the exclusive limit too: 10 kills nothing, while 15 takes the near crab and both bees,
    // which are about 14.1 away, and leaves the crab at 20.
    EXPECT_EQ(Enemy::KillOverDistance(from, 10), 0);
    EXPECT_EQ(Enemy::KillOverDistance(from, 15), 3);
    EXPECT_EQ(Within(from, 30, Lane::Any), List{far});
    EXPECT_EQ(GetStat(Stat::EnemiesDestroyed_Run), 3);
    EXPECT_EQ(GetStat(Stat::BeeDestroyed_Run), 2);

    // An enemy whose segment is gone leaves the list too.
    Swipe(Direction::Left);
    RunTo(70);
    EXPECT_EQ(Within(from, 100, Lane::Any), List{});
}

TEST_F(TrackObjects, AKilledEnemyLeavesAWreckAheadOfTheRunnerForAMoment) {
    StartWith(R"(<use template="track/crab" m_lane="Middle" Distance="10"/>)");
    RunTo(5);
    // The roll carries the runner through the crab at 10 and destroys it instead of ending the
    // run.
    Swipe(Direction::Down);
    RunTo(15);
    EXPECT_TRUE(Shown<Enemy>().empty());
    ASSERT_EQ(Shown<ContactEffect>().size(), 1u);
    // The crab stood at 10 and the runner is now at 15, so the wreck must have been placed or
    // carried forward to be ahead of him.
    EXPECT_GT(Shown<ContactEffect>()[0]->Owner().Position().z, Runner().CurrentPosition().z);
    RunFor(1);
    EXPECT_TRUE(Shown<ContactEffect>().empty());
}

// Each copy of the section reuses the pooled enemies of the one before.
TEST_F(TrackObjects, MovingEnemiesStartWhenTheRunnerIsNearInEachLife) {
    StartWith(R"(<use template="track/grub" m_lane="Left" Distance="5"/>
                 <use template="track/bee_flying" m_lane="Right" Distance="6"/>
                 <use template="track/crab_walking" m_lane="Right" Distance="25"/>)");
    // The first copy begins to move during the intro.
    for (const float section : {300.0f, 600.0f}) {
        // At this point the grub, 5 into the section, is still 47 ahead and must not have moved.
        RunTo(section - 42);
        // Fetched once while the enemies stand still, so each index keeps meaning the same enemy
        // after they start to move.
        const std::vector<Enemy*> enemies = Shown<Enemy>();
        ASSERT_EQ(enemies.size(), 3u);
        const auto place = [&](int index) {
            return enemies[index]->Owner().Position() - glm::vec3(0, 0, RoadStart + section);
        };
        EXPECT_NEAR(place(0).z, 5, 0.01f);
        RunTo(section - 5);
        // The runner is 5 before the section and the grub, having covered about 11, is just behind
        // him. The bee has come 8.5 closer and the crab 1.6.
        EXPECT_NEAR(place(0).z, -6, 1);
        EXPECT_NEAR(place(1).z, -2.5f, 1);
        EXPECT_NEAR(place(2).z, 23.4f, 1);
        EXPECT_NEAR(place(0).x, -1.6f, 0.01f);
    }
}

TEST_F(TrackObjects, AGrubReportsItsPassingOnceAndNotWhenItIsReused) {
    // The replaced animator stays in Passed only while the flag is set, so a report can be counted
    // as a frame spent in that state.
    ReplaceData("animators/courier/reactions.xml", R"(<animator>
        <state name="Rest"><transition to="Passed" when="On_PassedRollgrub"/></state>
        <state name="Passed"><transition to="Rest" when="!On_PassedRollgrub"/></state></animator>)");
    StartWith(R"(<use template="track/grub" m_lane="Left" Distance="25"/>)");
    const std::vector<Animator*> animators = Runner().Owner().GetAllInSubtree<Animator>();
    const auto countPassingsUpTo = [&](float distance) {
        int64_t passings = 0;
        // Goes frame by frame because a state that lasts one frame would be over by the time a
        // longer run returns.
        while (Distance() < distance) {
            RunFrame();
            passings += std::ranges::count(animators, "Passed", &Animator::CurrentState);
        }
        return passings;
    };
    // The first grub dies while it approaches, and the next copy of the section reuses it.
    RunTo(0);
    ASSERT_EQ(Enemy::KillOverDistance(Runner().CurrentPosition(), 30), 1);
    // The reused grub stands at 325. Nothing may be reported up to 310, neither for the killed
    // grub nor for its return to the road, and then exactly one passing follows.
    EXPECT_EQ(countPassingsUpTo(310), 0);
    EXPECT_EQ(countPassingsUpTo(400), 1);
}

TEST_F(TrackObjects, EachSplitterPushesTheRunnerToItsOwnRandomSide) {
    // The section is a single segment, so a splitter comes every 30: at 15, 45, 75 and so on,
    // eight in all.
    StartOn(
        R"(<segment name="A-1"><use template="track/splitter" m_lane="Middle" Distance="15"/></segment>)");
    std::set<Lane> sides;
    for (float start = 0; start < 240; start += 30) {
        RunTo(start + 10);
        const std::vector<Splitter*> splitters = Shown<Splitter>();
        // The splitter already passed may still be active 15 before the start of this segment, so
        // the first one beyond that start is taken.
        const auto isAhead = [&](const Splitter* one) {
            return one->Owner().Position().z > RoadStart + start;
        };
        const Lane side = (*std::ranges::find_if(splitters, isAhead))->LaneToGo();
        sides.insert(side);
        RunTo(start + 22);
        ASSERT_EQ(Runner().TrackRunner()->GetCurrentLane(), side);
        // Returns to the middle lane, where the next splitter stands.
        Swipe(side == Lane::Left ? Direction::Right : Direction::Left);
    }
    EXPECT_EQ(sides, (std::set{Lane::Left, Lane::Right}));
}

TEST_F(TrackObjects, ASplitterLeavesNoRunnerInItsLaneAfterALateDodge) {
    StartOn(
        R"(<segment name="A-1"><use template="track/splitter" m_lane="Middle" Distance="15"/></segment>)");
    using enum TrackRunner::Direction;
    // Switches lanes 2 before the splitter and reports the lane 7 after it. For splitter 1 that is
    // at 43 and 52, with the splitter itself at 45.
    const auto changeLanesAt = [this](int splitter, TrackRunner::Direction direction) {
        RunTo(30 * splitter + 13);
        Runner().TrackRunner()->SwitchLanes(direction, false);
        RunTo(30 * splitter + 22);
        return EnumName(*Runner().CurrentLane());
    };
    EXPECT_EQ(changeLanesAt(0, Left), "Left");
    // The runner comes from the left and moves towards the middle, which is the splitter's own
    // lane, so he ends on the left again.
    EXPECT_EQ(changeLanesAt(1, Right), "Left"); // turned back
    // Brings him from the left lane to the middle, so that the next dodge starts there and ends on
    // the right.
    Runner().TrackRunner()->SwitchLanes(Right, false);
    EXPECT_EQ(changeLanesAt(2, Right), "Right");
    EXPECT_EQ(changeLanesAt(3, Left), "Right");
}

TEST_F(TrackObjects, ABeeFiresByTimeToContactAndAJumpClearsItsFire) {
    StartWith(R"(<use template="track/bee_with_attack" m_lane="Middle" Distance="10"/>)");
    RunUntil([] { return !Shown<EnemyAttack>().empty(); });
    // The distance left when the shot appears is the speed of 14 times the attack's preload time.
    EXPECT_NEAR(10 - Distance(), 14 * Shown<EnemyAttack>()[0]->PreLoadTime(), 0.5f);
    RunTo(4);
    Swipe(Direction::Up);
    RunTo(20);
    EXPECT_FALSE(Movement().IsDeadState());
    EXPECT_EQ(GetStat(Stat::BeeDestroyed_Run), 1);

    // The reused bee holds its fire again, and a roll does not pass it.
    RunTo(270);
    // The reused bee stands at 310 and is still 40 away; an attack shown now would be left over
    // from its first life.
    EXPECT_TRUE(Shown<EnemyAttack>().empty());
    RunTo(305);
    Swipe(Direction::Down);
    RunTo(320);
    EXPECT_TRUE(Movement().IsDeadState());
}

// The pad is met at 10 and again at 310. A count of 1 would mean that it came back from the pool
// already used.
TEST_F(TrackObjects, AReusedDashPadWorksAgain) {
    StartWith(R"(<use template="track/dash_pad" m_lane="Middle" Distance="10"/>)");
    RunTo(320);
    EXPECT_EQ(GetStat(Stat::UsedDashpad_Run), 2);
}

TEST_F(TrackObjects, ADirectionalSpringCarriesAnObjectToItsTargetInALaterSegment) {
    StartOn(R"(<segment name="A-1"><object><TrackObject m_lane="Left" Distance="5"/>
                   <Spring m_directionalTarget="target" m_travelPattern="0 60"/></object></segment>
               <segment name="A-2"><object name="target"><TrackObject m_lane="Right" Distance="5"/><Reference/></object></segment>)");
    // The second copy of the section must not take the first one's target.
    Spring& spring = *Shown<Spring>().at(1);
    Object& parcel = Object::Make("parcel");
    parcel.SetPosition(spring.Owner().Position());
    spring.BounceObject(parcel);
    RunFor(0.25);
    // Covering 15 in a quarter of a second is 60 a second, so the parcel is halfway to a target 30
    // ahead.
    EXPECT_NEAR(parcel.Position().z - spring.Owner().Position().z, 15, 1.1f);
    // Stops game time in mid-flight. The parcel must take up its path again afterwards and still
    // arrive.
    Time::SetScale(0);
    RunFor(0.1);
    Time::SetScale(1);
    RunFor(1);
    EXPECT_LT(glm::distance(parcel.Position(), Shown<Reference>().at(1)->Owner().Position()), 0.6f);
}

TEST_F(TrackObjects, AQuietFrameAmongThemAllocatesNothing) {
    // Everything stands in the side lanes, so the runner can stay in the middle unharmed for the
    // whole test.
    StartOn(R"(<segment name="A-1">
        <use template="track/rings" m_lane="Left" Distance="2"/><use template="track/orbs" m_lane="Right" Distance="2"/>
        <use template="track/bee_with_attack" m_lane="Left" Distance="5"/><use template="track/grub" m_lane="Right" Distance="28"/>
        <use template="track/spring" m_lane="Left" Distance="12"/><use template="track/hoop" m_lane="Left" Distance="18"/>
        <use template="track/dash_pad" m_lane="Left" Distance="24"/></segment>)");
    // At 14 a second this passes the section several times, so pools and buffers can reach their
    // size before anything is counted.
    RunFor(25);
    // The score changes in most frames, and showing it may allocate.
    OverlaySystem::Instance()->HidePage(OverlayPageIdentifier::ingameHUD);
    RunFor(1);
    int quiet = 0;
    for (int frame = 0; frame < 300; ++frame) {
        // A new counter for each frame, so one frame that allocates lowers the total by exactly
        // one.
        const AllocationCount allocations;
        RunFrame();
        quiet += allocations.SinceStart() == 0;
    }
    EXPECT_EQ(quiet, 300);
}

} // namespace
