/*
 * Lays short stretches of track from XML or with LayPlain, then checks how the track finds,
 * numbers, trims, hides and banishes its segments and what stands on them. The tests act on the
 * one track that MainTrack() returns, so the order of laying, despawning and querying decides
 * which indices and counts are right. Expected positions are in world space: the second segment
 * starts at z = 30, so Distance 5 on it means z = 35.
 */
#include "tests/track/TrackWorld.h"

#include "platform/text/Format.h"

namespace {

using namespace Zephrun;

class TrackTest : public TrackWorld {
protected:
    // The index is a place among the segments laid at this moment, not a segment number.
    // Despawning the first segment moves the others down by one while they keep their numbers.
    static TrackSegment* At(std::size_t index) { return MainTrack().Segments()[index].Get(); }
    // Sets one bit per listed type, at the position given by the enum value, which is the form the
    // obstacle search takes as its filter.
    static BitFlags32 Types(std::initializer_list<TrackObstacle::Type> types) {
        BitFlags32 flags;
        for (const TrackObstacle::Type type : types) flags.SetIndex(static_cast<int>(type), true);
        return flags;
    }
};

TEST_F(TrackTest, FindsNeighbouringAndNearestSegments) {
    EXPECT_EQ(MainTrack().GetLastSegment(), nullptr);
    EXPECT_EQ(MainTrack().FindNearestSegment({0, 0, 0}), nullptr);
    LayPlain(3);
    EXPECT_EQ(MainTrack().GetNextSegment(At(1)), At(2));
    EXPECT_EQ(MainTrack().GetNextSegment(At(2)), nullptr);
    EXPECT_EQ(MainTrack().GetNextSegment(nullptr), nullptr);
    EXPECT_EQ(MainTrack().GetPreviousSegment(At(0)), nullptr);
    EXPECT_EQ(MainTrack().GetPreviousSegment(At(2)), At(1));
    // Nearness is measured to where a segment starts, not by which segment contains the point. z =
    // 46 lies on the second segment, but its start at 30 is 16 away and the third's start at 60
    // only 14.
    EXPECT_EQ(MainTrack().FindNearestSegment({0, 0, 46}), At(2));
    TrackSegment& elsewhere = Object::Make("segment").Add<TrackSegment>();
    // A segment that is not on the track counts as standing before the first one: its next segment
    // is the first, and it has no previous one.
    EXPECT_EQ(MainTrack().GetNextSegment(&elsewhere), At(0));
    EXPECT_EQ(MainTrack().GetPreviousSegment(&elsewhere), nullptr);
}

TEST_F(TrackTest, NumbersAndNamesItsSegments) {
    LayPlain(2);
    EXPECT_EQ(At(1)->Name(), "1-Plain-Test");
    EXPECT_EQ(At(1)->Section()->Name(), "Section: Test");
    MainTrack().DespawnSegmentAtIndex(0);
    EXPECT_EQ(MainTrack().Sections().size(), 1u);
    LayPlain();
    // Numbers go on counting after a despawn, so the new segment is number 2 although it stands at
    // index 1. Only Clear starts them again at 0.
    EXPECT_EQ(At(1)->SegmentNumber(), 2);
    MainTrack().Clear();
    EXPECT_EQ(LayPlain().SegmentNumber(), 0);
}

TEST_F(TrackTest, TrimsTunnelSegmentsFromTheEnd) {
    LayPlain(4);
    const std::string tunnel = "<segment m_type='Tunnel' Lanes='Tunnel, Tunnel, Tunnel'/>";
    Lay(tunnel + tunnel + tunnel + tunnel);
    // Counted from the third segment.
    const std::pair<int, std::size_t> cases[] = {{7, 8}, {4, 5}, {3, 4}, {1, 4}};
    // The cases run on the same track without laying it again, so the remaining counts must fall.
    // Here the number left is one more than the count: 7 leaves all 8 and 4 leaves 5. A count of 1
    // would leave 2, but the four plain segments stay because only tunnel segments are removed.
    for (const auto& [remaining, left] : cases) {
        MainTrack().RemoveTunnelSegmentsUntil(remaining, *At(2));
        EXPECT_EQ(MainTrack().Segments().size(), left) << remaining;
    }
    Lay(tunnel);
    MainTrack().DespawnEverythingBeforeTunnel();
    EXPECT_EQ(MainTrack().Segments().size(), 1u);
}

// Decorations are added as obstacles where the track's shape changes between two segments. The
// level 2 middle lane drops at the end of the first segment, so that one owns the fall at height 4
// and z = 30. The left rail ends there too, and that transition belongs to the following segment.
TEST_F(TrackTest, DecoratesDropsAndRails) {
    const std::string rails = "<piece m_lane='Left' m_isRail='true'/><piece m_lane='Middle' m_level='2'/>";
    TrackSegment& high = Lay("<segment>" + rails + "</segment>");
    TrackSegment& low = Lay("<segment/>");
    ASSERT_EQ(high.TrackObstacles().size(), 1u);
    EXPECT_EQ(high.TrackObstacles()[0]->m_type, TrackObstacle::Type::DecorationNormalEndFall);
    EXPECT_LT(glm::distance(high.TrackObstacles()[0]->Owner().Position(), {0, 4, 30}), 0.001f);
    ASSERT_EQ(low.TrackObstacles().size(), 1u);
    EXPECT_EQ(low.TrackObstacles()[0]->m_type, TrackObstacle::Type::DecorationRailToNormal);
}

TEST_F(TrackTest, FindsTheNearestObstacleInALaneAndAnArc) {
    LayPlain();
    TrackSegment& segment =
        Lay("<segment>"
            "<obstacle m_type='High' m_placement='DoubleRight' m_lane='Middle' position='0 3 8'/>"
            "<obstacle m_type='Low' m_lane='Left' Distance='3'/></segment>");
    // The runner stands in the right lane, 3 units into the second segment. The High obstacle is
    // then 5 ahead and 1.6 to the side, and the Low one is level with the runner in the left lane.
    const glm::vec3 runner(1.6f, 0, 33);
    const glm::vec3 ahead(0, 0, 1);
    const BitFlags32 all(-1);
    float distance = 0;
    // Each call overwrites the captured distance, so a check of it must directly follow the search
    // it belongs to.
    const auto find = [&](const glm::vec3& direction, float angle, float range, Lane lane, BitFlags32 types) {
        const TrackObstacle* found = MainTrack().GetNearestObstacleInArc(segment, runner, direction, angle,
                                                                         range, lane, types, distance);
        return found ? EnumName(found->m_type) : "none";
    };
    // DoubleRight makes the obstacle block the right lane as well, although its own lane is the
    // middle.
    EXPECT_EQ(find(ahead, 90, 20, Lane::Right, all), "High");
    EXPECT_NEAR(distance, std::hypot(1.6f, 5), 0.001f); // height is ignored
    // The angle is the full width of the arc. The obstacle is about 17.7 degrees off the
    // direction, inside the 45 on each side that 90 allows but outside the 15 that 30 allows.
    EXPECT_EQ(find(ahead, 30, 20, Lane::Right, all), "none");
    // A failed search still writes the distance, as a huge value. It is compared as a ratio
    // because neighbouring floats of this size are far more than 0.001 apart.
    EXPECT_NEAR(distance / 1.8446743e19f, 1, 0.001f);
    EXPECT_EQ(find(ahead, 90, 5, Lane::Right, all), "none");
    EXPECT_EQ(find(-ahead, 80, 20, Lane::Any, all), "none");
    // A zero direction switches the angle test off, so the Low obstacle beside the runner is found
    // and is nearer than the High one.
    EXPECT_EQ(find(glm::vec3(0), 0, 20, Lane::Any, all), "Low");
    EXPECT_EQ(find(ahead, 90, 20, Lane::Any, Types({TrackObstacle::Type::High})), "High");
}

TEST_F(TrackTest, FindsObjectsNearAPoint) {
    const auto hoops = [](const char* left, const char* middle) {
        return Format("<segment><object><TrackObject m_lane='Left' Distance='{0}'/><Hoop/></object>"
                      "<object><TrackObject m_lane='Middle' Distance='{1}'/><Hoop/></object></segment>",
                      left, middle);
    };
    Lay(hoops("10", "28") + hoops("5", "20"));
    // The hoops stand at z = 10 and 28 on the first segment and 35 and 50 on the second. Range 10
    // around z = 30 reaches 28 and 35, so the search also covers the segment before the given one.
    // The flags true and false leave out 28, which is behind the point, so only 50 remains. In the
    // last case nothing is found and z = 0 stands for null.
    const std::tuple<Track::SearchRange, std::size_t, float> cases[] = {
        {{10}, 2, 28}, {{30, Lane::Left}, 2, 35}, {{30, Lane::Middle, true, false}, 1, 50}, {{1}, 0, 0}};
    std::vector<TrackObject*> found;
    for (const auto& [range, count, z] : cases) {
        // The same vector serves each case, so the call has to replace the old results rather than
        // append to them.
        MainTrack().GetObjectsNear(*At(1), {0, 0, 30}, range, found);
        EXPECT_EQ(found.size(), count) << z;
        const TrackObject* nearest = MainTrack().GetNearestObject(*At(1), {0, 0, 30}, range);
        EXPECT_NEAR(nearest ? nearest->Owner().Position().z : 0, z, 0.001f);
    }
}

TEST_F(TrackTest, HidesSideTrackSpringsAndPowerUpsDuringADash) {
    const TrackSegment& segment = Lay(R"xml(<segment>
        <object><TrackObject/><Spring m_targetLevel='Rails'/></object>
        <object><TrackObject/><PowerUp m_powerUpType='Magnet'/></object>
        <object><TrackObject/><Spring/></object>
        <object><TrackObject/><PowerUp m_powerUpType='Shield'/></object></segment>)xml");
    // A grapplex spawns only where a side track may begin.
    segment.TrackObjects()[3]->Get<PowerUp>()->m_powerUpType = PowerUp::Type::Grapplex;
    // The argument tells whether to reveal: false hides the objects and true brings them back. The
    // spring without a target level and the grapplex stay visible in both passes.
    for (const bool revealing : {false, true}) {
        MainTrack().HideObjectsWhenDashing(revealing);
        std::vector<bool> shown;
        for (const auto& object : segment.TrackObjects()) shown.push_back(object->Owner().IsActive());
        EXPECT_EQ(shown, (std::vector<bool>{revealing, revealing, true, true}));
    }
}

TEST_F(TrackTest, TheEndOfADashDoesNotBringBackWhatIsCollectedOrBanished) {
    const TrackSegment& segment = Lay(R"xml(<segment>
        <object><TrackObject/><PowerUp m_powerUpType='Magnet'/></object>
        <object><TrackObject/><Spring m_targetLevel='Rails'/></object></segment>)xml");
    segment.TrackObjects()[0]->Get<PowerUp>()->Collect();
    segment.TrackObjects()[1]->Banish();
    // Both objects are already inactive for good when the dash hides things. Revealing must
    // therefore not simply activate every spring and power-up of these kinds.
    for (const bool revealing : {false, true}) MainTrack().HideObjectsWhenDashing(revealing);
    for (const auto& object : segment.TrackObjects()) EXPECT_FALSE(object->Owner().IsActive());
}

TEST_F(TrackTest, BanishesThreatsNearAPointButKeepsGapBlockers) {
    TrackSegment& segment = Lay(R"xml(<segment>
        <obstacle m_type='Low' m_lane='Left' Distance='5'/>
        <obstacle m_type='Low' m_lane='Left' Distance='15'/>
        <obstacle m_type='HalfHeightGapBlocker' m_lane='Left' Distance='15'/>
        <object><TrackObject Distance='16'/><Enemy m_kind='Crab'/></object>
        <object><TrackObject Distance='16'/><Hoop/></object></segment>)xml");
    // The first obstacle is within 8 units of the point but behind it, and with these flags it
    // stays. Ahead of the point, the Low obstacle and the enemy go, while the gap blocker and the
    // hoop stay.
    MainTrack().BanishPlaceablesAround(segment, {0, 0, 10}, 8, true, false);
    std::vector<bool> left;
    for (const auto& obstacle : segment.TrackObstacles()) left.push_back(obstacle->Owner().IsActive());
    for (const auto& object : segment.TrackObjects()) left.push_back(object->Owner().IsActive());
    EXPECT_EQ(left, (std::vector<bool>{true, false, true, false, true}));
}

} // namespace
