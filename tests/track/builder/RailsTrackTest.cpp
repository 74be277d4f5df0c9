/*
 * Runs the game on short XML roads to see where rails, the springs that lead up to them and tether
 * power-ups may appear. The constructor swaps in the rails data before a test calls StartOn, which
 * sets the road, starts the game and then the run. The tests advance until enough road is laid or
 * a condition holds, then compare sets of segment numbers collected by Find. Rails and tether
 * block each other, so several expectations name the first segment where one may return.
 */
#include "content/placeables/PowerUpManager.h"
#include "content/placeables/Spring.h"
#include "core/events/PQEventDispatch.h"
#include "tests/RunTest.h"
#include "track/builder/TracksManager.h"
#include "ui/binding/PropertyReference.h"

#include <set>

namespace {

using namespace Zephrun;

// The road of these tests begins with the main track's segment number 2.
class RailsTrack : public RunTest {
protected:
    using Numbers = std::set<int>;
    static inline const std::string SpringObject =
        R"(<use template="track/rails_spring" m_lane="Left" Distance="12"/>)";
    static inline const std::string TetherObject =
        R"(<use template="track/power_up" m_lane="Right" Distance="12" m_powerUpType="Grapplex"/>)";

    RailsTrack() {
        ReplaceData("Track/Rails.xml", R"(<object><section name="High" m_type="Rails" m_difficultyMax="10">
            <segment name="A-1" m_type="Rail" Lanes="Straight 2, Straight 2, Straight 2"/></section></object>)");
    }

    // Every place for a power-up is filled.
    void StartOn(const std::string& segments) {
        SetRoad(segments);
        Start();
        PropertyReference(PowerUpManager::Instance(), "m_basePowerUpChancePercent").Set(100.0f);
        SetRunSpeed(40);
        StartRun();
    }
    // The content goes inside each segment and the attributes into its tag. As the road begins
    // with number 2, Segments(6) takes the numbers 2 to 7 and whatever is appended next starts on
    // 8.
    static std::string Segments(int count, const std::string& content = "",
                                const std::string& attributes = "") {
        std::string segments;
        for (int i = 0; i < count; ++i)
            segments += "<segment name='A-1' " + attributes + ">" + content + "</segment>";
        return segments;
    }
    static TracksManager& Builder() { return *TracksManager::Instance(); }
    static Track& Rails() { return *Builder().GetTrack(Track::Type::Rails); }
    static Track& Road() { return *Builder().GetTrack(Track::Type::Main); }

    // The numbers of the laid road segments for which the condition holds.
    static Numbers Find(const std::function<bool(TrackSegment&)>& condition) {
        Numbers found;
        for (const Ref<TrackSegment>& segment : Road().Segments()) {
            if (condition(*segment)) found.insert(segment->SegmentNumber());
        }
        return found;
    }
    static bool HasSpring(TrackSegment& segment) {
        const Spring* spring = segment.GetSpringGoingOtherTrackInSegment(Track::Type::Rails);
        return spring && spring->Owner().IsActive();
    }
    static bool HasTether(TrackSegment& segment) {
        const PowerUp* powerUp = segment.FindPowerupInSegment(PowerUp::Type::Grapplex);
        return powerUp && powerUp->Owner().IsActive();
    }
    void RunUntilLaid(int number) {
        // The length goes on counting when old segments are removed, and the numbers begin at 0,
        // so for 9 it has to reach 10.
        RunUntil([&] { return Road().TrackLength() > number; });
    }
};

TEST_F(RailsTrack, OnlyItsSpringsShowTheSign) {
    StartOn(Segments(1, SpringObject + R"(<use template="track/spring" m_lane="Right" Distance="12"/>)"));
    // The set merges equal pairs, so the check does not depend on how many springs exist, while
    // one spring with the wrong sign would add a pair.
    std::set<std::pair<Track::Type, bool>> signs;
    for (const Spring* spring : Scenes::FindAll<Spring>())
        signs.emplace(spring->TargetLevel(), spring->Owner().FindDescendant("rails sign")->IsActive());
    EXPECT_EQ(signs, (decltype(signs){{Track::Type::Main, false}, {Track::Type::Rails, true}}));
}

TEST_F(RailsTrack, BeginsAboveItsSpringAndIsGoneBeforeTheNextSpringAppears) {
    StartOn(Segments(1, SpringObject));
    EXPECT_EQ(Find(HasSpring), Numbers{2});
    ASSERT_EQ(Rails().Segments().size(), 6u);
    // The spring stands 12 units into the first segment of the road, and the first rail starts
    // 22.5 further on at a height of 25.
    EXPECT_EQ(Rails().Segments()[0]->Owner().Position(), glm::vec3(0, 25, RoadStart + 12 + 22.5f));

    // The runner misses the spring. No rail vanishes in front of it.
    std::size_t left = 6;
    RunUntil([&] {
        if (!Rails().Segments().empty() && std::exchange(left, Rails().Segments().size()) != left) {
            EXPECT_LT(Rails().Segments()[0]->Owner().Position().z, Runner().CurrentPosition().z);
        }
        return Rails().Segments().empty();
    });
    EXPECT_EQ(Find(HasSpring), Numbers{});
    RunUntil([] { return !Rails().Segments().empty(); }, 3);
    EXPECT_EQ(Find(HasSpring).size(), 1u);
}

TEST_F(RailsTrack, EndsAboveARoadWithoutGapsAndObstacles) {
    const std::string mines = R"(<obstacle m_type="Mine" m_lane="Right" Distance="25"/>)";
    StartOn(Segments(6) + Segments(1, SpringObject) + Segments(20, mines, "Lanes='Straight, Gap, Straight'"));
    Swipe(Direction::Left);
    RunUntil([] { return Runner().isOnHighRails() && Road().TrackLength() > 17; });
    // The spring is on segment 8, so the rails end at 15, or exactly at z = 454.5.
    const Numbers closed = Find([](TrackSegment& segment) {
        return segment.SegmentNumber() > 8 &&
               segment.GetPiece(TrackPiece::Lane::Middle)->PieceType() == TrackPiece::Type::Straight;
    });
    // The spring stands at 8 * 30 + 12 = 252, the rails begin 22.5 further on, at 274.5, and six
    // of them with 30 units each reach 454.5. That is 4.5 into segment 15, whose gap is closed
    // together with those of its two neighbours.
    EXPECT_EQ(closed, (Numbers{14, 15, 16}));
    const Numbers cleared = Find([](TrackSegment& segment) {
        return !segment.TrackObstacles().empty() && !segment.TrackObstacles()[0]->Owner().IsActive();
    });
    // The mines on 14, 15 and 16 stand at 445, 475 and 505. The one at 475, the first after the
    // end of the rails, is switched off.
    EXPECT_EQ(cleared, Numbers{15});

    // The road stays below the runner and reaches into the fog.
    RunUntil([] {
        const float z = Runner().CurrentPosition().z;
        EXPECT_LT(Road().Segments().front()->Owner().Position().z, z - 10);
        EXPECT_GT(Road().GetLastSegment()->Owner().Position().z + 30, z + 130);
        return !Runner().isOnHighRails() && !Runner().isInAir();
    });
}

TEST_F(RailsTrack, KeepsTheTetherOutUntilItsEnd) {
    StartOn(Segments(6) + Segments(1, SpringObject + TetherObject) + Segments(20, TetherObject));
    RunUntilLaid(9);
    EXPECT_EQ(Find(HasSpring), Numbers{8});
    EXPECT_EQ(Find(HasTether), Numbers{});
    RunUntilLaid(17);
    // The rails from segment 8 end on 15, so 16 is the first free place. The tether there holds
    // off the one offered on 17.
    EXPECT_EQ(Find(HasTether), Numbers{16});
}

TEST_F(RailsTrack, IsKeptOutByTheTetherUntilItsEnd) {
    StartOn(Segments(6) + Segments(1, TetherObject + SpringObject) + Segments(30, SpringObject));
    RunUntilLaid(9);
    EXPECT_EQ(Find(HasTether), Numbers{8});
    // The length is asked of the runner, not written down. If it were 5, tetherEnd would be 14 and
    // the first spring would be expected on 15.
    const int tetherEnd = 9 + Runner().CalcGrapplexTrackLength();
    RunUntil([] { return !Find(HasSpring).empty(); });
    EXPECT_EQ(Find(HasSpring), Numbers{tetherEnd + 1});
}

TEST_F(RailsTrack, IsForgottenAtAZoneChangeAsTheTetherIs) {
    // The rails of the spring on 2 end at 72 + 22.5 + 180 = 274.5, on segment 9. The tether on 10
    // is therefore allowed, and both kinds are blocked when the zone changes.
    StartOn(Segments(1, SpringObject) + Segments(7) + Segments(1, TetherObject) + Segments(9));
    RunUntilLaid(11);
    ASSERT_FALSE(Builder().CanSpawnRail() || Builder().CanSpawnGrapplex());
    Movement().SetEnabled(false); // there is no tunnel, so the whole road goes
    PQEventDispatch::GenerateEvent(EventNames::ChangeZone);
    for (int frame = 0; frame < 200 && Builder().IsLoading(); ++frame) RunFrame();
    EXPECT_TRUE(Builder().CanSpawnRail());
    EXPECT_TRUE(Builder().CanSpawnGrapplex());
}

} // namespace
