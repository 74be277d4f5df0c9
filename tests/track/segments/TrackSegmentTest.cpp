/*
 * Checks what a laid segment consists of and where its parts end up. Lay turns a piece of XML into
 * a segment at the end of the main track, and the tests then look at its pieces, obstacles and
 * objects. Which model was chosen is read from the name of the pooled instance, and faults in a
 * template are read from the logged errors. Later tests call the routines of segments and
 * placeables directly, and the last one clears the track to see that the pools get their instances
 * back.
 */
#include "tests/track/TrackWorld.h"

#include "content/placeables/Hoop.h"
#include "platform/physics/BoxCollider.h"
#include "platform/text/Format.h"

namespace {

using namespace Zephrun;

class TrackSegmentTest : public TrackWorld {
protected:
    // The name of a pooled instance starts with the name of its model.
    static std::string ModelOf(const Component* component) {
        // "straight (3)" becomes "straight". A name without " (" is returned whole, because substr
        // then takes everything.
        return component ? component->Name().substr(0, component->Name().find(" (")) : "none";
    }
};

TEST_F(TrackSegmentTest, ChoosesTheZonesPieceForEachTypeAndLevel) {
    // The number behind a type is the level at which the piece begins, 0 if it is left out. The
    // same type therefore leads to different models.
    const std::pair<const char*, const char*> cases[] = {
        {"Straight", "straight"},
        {"Straight 1", "straight over"},
        {"Straight 2", "straight second"},
        {"Up", "up second"},
        {"Up -1", "up transition"},
        {"Down 1", "down transition"},
        {"Down 2", "down second"},
        {"HalfUp", "half up"},
        {"Gap", "gap"},
        {"Tunnel", "tunnel"},
        {"None", "none"},
    };
    for (const auto& [prototype, model] : cases) {
        const TrackSegment& segment =
            Lay("<segment Lanes='Straight, " + std::string(prototype) + ", Straight'/>");
        EXPECT_EQ(ModelOf(segment.GetPiece(Lane::Middle)), model) << prototype;
    }
    // With true as the second argument of Lay, a gap is laid as a straight piece.
    EXPECT_EQ(ModelOf(Lay("<segment Lanes='Gap, Gap, Gap'/>", true).GetPiece(Lane::Left)), "straight");
}

TEST_F(TrackSegmentTest, FallsBackAndLogsOnceWhenTheZoneLacksAModel) {
    // The second pass repeats both faults without adding messages, so two errors are expected and
    // not four. A missing piece is replaced by a straight one, while a missing obstacle is left
    // out.
    for (int i = 0; i < 2; ++i) {
        const TrackSegment& segment = Lay("<segment Lanes='TurnRight2, Straight, Straight'>"
                                          "<obstacle m_type='Mine' m_lane='Left'/></segment>");
        EXPECT_EQ(ModelOf(segment.GetPiece(Lane::Left)), "straight");
        EXPECT_TRUE(segment.TrackObstacles().empty());
    }
    EXPECT_EQ(TakeErrors(),
              (std::vector<std::string>{"The zone has no track piece TurnRight2 for the lane Left",
                                        "The zone has no obstacle Mine for the lane Left"}));
}

TEST_F(TrackSegmentTest, LaysTheValidPartsOfAFaultyTemplate) {
    LayPlain();
    const TrackSegment& segment = Lay("<segment Lanes='Spiral, None, Straight'>"
                                      "<obstacle m_type='Low' m_lane='Middle'/>"
                                      "<obstacle m_type='Low' m_lane='Any' position='1.6 0 15'/></segment>");
    EXPECT_EQ(ModelOf(segment.GetPiece(Lane::Left)), "straight");
    ASSERT_EQ(segment.TrackObstacles().size(), 1u);
    // This is the obstacle with the lane Any. Its lane follows from x = 1.6, and the one in the
    // middle was dropped because None leaves no piece there.
    EXPECT_EQ(segment.TrackObstacles()[0]->m_lane, Lane::Right);
    EXPECT_EQ(TakeErrors().size(), 2u); // the unknown piece, and the obstacle in a lane without a piece
    EXPECT_LT(glm::distance(LayPlain().Owner().Position(), {0, 0, 60}), 0.001f);
}

TEST_F(TrackSegmentTest, ObstaclesFitTheHeightOfTheirPiece) {
    // The types change their model at different levels: on "Straight 1" the Low obstacle keeps its
    // ordinary model, while the blocker already takes the one for a raised piece.
    const std::tuple<const char*, const char*, const char*> cases[] = {
        {"Low", "Straight", "low"},
        {"Low", "Up", "low over"},
        {"Low", "Straight 1", "low"},
        {"Low", "Straight 2", "low second"},
        {"HalfHeightGapBlocker", "Straight", "blocker"},
        {"HalfHeightGapBlocker", "Straight 1", "blocker over"},
        {"HalfHeightGapBlocker", "Straight 2", "blocker over"},
    };
    for (const auto& [type, piece, model] : cases) {
        const TrackSegment& segment =
            Lay(Format("<segment Lanes='{0}, Straight, Straight'><obstacle m_type='{1}' "
                       "m_lane='Left' Distance='15'/></segment>",
                       piece, type));
        ASSERT_FALSE(segment.TrackObstacles().empty());
        EXPECT_EQ(ModelOf(segment.TrackObstacles()[0].Get()), model) << type << " on " << piece;
    }
}

TEST_F(TrackSegmentTest, EndsWhereItsLanesEnd) {
    const TrackSegment& segment = Lay("<segment Lanes='Straight, Up, Straight'/>");
    EXPECT_LT(glm::distance(segment.EndPoint(Lane::Left).m_location, {-1.6f, 0, 30}), 0.001f);
    EXPECT_LT(glm::distance(segment.EndPoint(Lane::Middle).m_location, {0, 4, 30}), 0.001f);
    const TrackSegment& next = LayPlain();
    EXPECT_LT(glm::distance(next.Owner().Position(), {0, 0, 30}), 0.001f);
    // The middle lane ended at a height of 4, which is level 2, and the next segment starts at
    // level 0 again. A positive difference means that the previous one ends higher.
    EXPECT_EQ(next.DiffLevelWithPrevious(segment, Lane::Middle), 2);
}

TEST_F(TrackSegmentTest, AVariableGapIsAFractionOfAJumpLong) {
    LayPlain(3);
    const Character& character = StartRun();
    RunFrames(1);
    const TrackSegment& gap = Lay("<segment m_type='VariableGap' Lanes='None, None, None'/>");
    // At 12 units per second and a jump of one second, for example, the gap would be 9 units long.
    // It follows three plain segments, so it starts at 90.
    const float length = character.CurrentBaseSpeed() * character.JumpTimeLength() * 0.75f;
    EXPECT_LT(glm::distance(gap.EndPoint(Lane::Right).m_location, {1.6f, 0, 90 + length}), 0.001f);
}

// The obstacle goes into the segment's list of obstacles, the hoop and the crab into its list of
// objects in this order. Both objects have the lane Any, so their x decides: -1.6 is left and 0 is
// middle.
constexpr const char* hoopAndCrab = R"xml(
    <segment>
      <obstacle m_type='Low' m_lane='Right' Distance='15'/>
      <object position='-1.6 1 20' rotation='0 90 0'><TrackObject m_lane='Any'/><Hoop/></object>
      <object position='0 0 25'><TrackObject m_lane='Any'/><Enemy m_kind='Crab'/></object>
    </segment>)xml";

TEST_F(TrackSegmentTest, PlacesObjectsLikeTheirTemplates) {
    const TrackSegment& segment = Lay(hoopAndCrab);
    ASSERT_EQ(segment.TrackObjects().size(), 2u);
    const TrackObject& hoop = *segment.TrackObjects()[0];
    EXPECT_TRUE(hoop.Get<Hoop>());
    EXPECT_EQ(hoop.m_lane, Lane::Left);
    EXPECT_LT(glm::distance(hoop.Owner().Position(), {-1.6f, 1, 20}), 0.001f);
    // A quarter turn around the y axis takes the forward direction from z to x.
    EXPECT_LT(glm::distance(hoop.Owner().Forward(), {1, 0, 0}), 0.001f);
    EXPECT_EQ(segment.TrackObjects()[1]->m_lane, Lane::Middle);
}

TEST_F(TrackSegmentTest, ObstaclesAndObjectsCanBePlacedSeparately) {
    TrackSegment& segment = LayPlain();
    const Ref<TemplateSegment> prototype = MakeSection(hoopAndCrab).TemplateSegments()[0];
    // The obstacles are complete as soon as the routine has been started, whereas SetObjects
    // spreads its work over several frames.
    segment.StartRoutine(segment.SetObstacles(prototype, true));
    EXPECT_EQ(segment.TrackObstacles().size(), 1u);
    EXPECT_TRUE(segment.TrackObjects().empty());
    segment.StartRoutine(segment.SetObjects(prototype));
    EXPECT_EQ(segment.TrackObjects().size(), 1u); // the others follow in the next frames
    RunFrames(5);
    EXPECT_EQ(segment.TrackObjects().size(), 2u);
    EXPECT_EQ(segment.TrackObstacles().size(), 1u);
}

TEST_F(TrackSegmentTest, HangsObjectsBelowAGrapplexBeam) {
    LayPlain();
    StartRun();
    const TrackSegment& segment = Lay(
        "<segment m_type='Energy'><object><TrackObject m_lane='Middle' Distance='5' m_grapplexAngle='90'/>"
        "<Hoop/></object></segment>");
    const TrackObject& hoop = *segment.TrackObjects()[0];
    // The template asks for 90 degrees, but the angle is limited to 60.
    EXPECT_EQ(hoop.m_grapplexAngle, 60);
    // The length is compared, not the direction: the hoop keeps 3.75 units from the point of the
    // beam at Distance 5.
    EXPECT_NEAR(glm::length(hoop.Owner().LocalPosition() - glm::vec3(0, 0, 5)), 3.75f, 0.001f);
}

TEST_F(TrackSegmentTest, HidesThePlaceablesInARange) {
    LayPlain();
    TrackSegment& segment = Lay(hoopAndCrab); // at 45, 50 and 55
    // The range is given in world units and its upper end is excluded: the hoop at 50 is hidden,
    // while the obstacle at 45 and the crab at 55 stay.
    segment.RemovePlaceables(46, 55);
    EXPECT_TRUE(segment.TrackObstacles()[0]->Owner().IsActive());
    EXPECT_FALSE(segment.TrackObjects()[0]->Owner().IsActive());
    EXPECT_TRUE(segment.TrackObjects()[1]->Owner().IsActive());
    segment.DeactivatePlaceables();
    EXPECT_FALSE(segment.Owner().GetInSubtree<TrackPlaceable>());
}

TEST_F(TrackSegmentTest, ContentToolsPutWhatLiesOnTheGroundOntoASlope) {
    // The two knots and their control points lie on one line that rises at 45 degrees, so height
    // equals z. An object at z = 5 is lifted to 5, and its forward direction gets y = sqrt(0.5).
    Object& slope = InstantiateXml(R"xml(
        <object><Spline m_knots="low, high"/>
          <object name="low"><Knot m_length="14" m_controlPointNext="0 3 3"/></object>
          <object name="high" position="0 10 10"><Knot m_controlPointPrev="0 -3 -3"/></object>
        </object>)xml");
    const std::pair<const char*, bool> cases[] = {
        {"<TrackObstacle m_type='Low'/>", true},   {"<TrackObstacle m_type='Trap'/>", true},
        {"<TrackObstacle m_type='High'/>", false}, {"<TrackObject/><Dashpad/>", true},
        {"<TrackObject/><Hoop/>", false},
    };
    for (const auto& [components, moves] : cases) {
        Object& object = InstantiateXml("<object position='0 0 5'>" + std::string(components) + "</object>");
        TrackPlaceable& placeable = *object.Get<TrackPlaceable>();
        placeable.RotateIfNeeded(); // without a spline, nothing happens
        EXPECT_EQ(object.Position().y, 0);
        placeable.m_spline = slope.Get<BaseSpline>();
        placeable.RotateIfNeeded();
        EXPECT_NEAR(object.Position().y, moves ? 5 : 0, 0.05f) << components;
        EXPECT_NEAR(object.Forward().y, moves ? std::sqrt(0.5f) : 0, 0.05f) << components;
    }
}

TEST_F(TrackSegmentTest, ContentToolsCanStripAndDestroyAPlaceable) {
    const Ref<Object> object = &InstantiateXml(
        "<object><TrackObstacle/><BoxCollider/><Body/><object><BoxCollider/></object><object/></object>");
    auto& placeable = *object->Get<TrackPlaceable>();
    placeable.RemoveModel();
    // The children are gone at once, but the collider and the body of the object itself take until
    // the next frame. The obstacle component is the one that remains.
    EXPECT_TRUE(object->Children().empty());
    RunFrames(1);
    EXPECT_EQ(object->Components().size(), 1u);
    placeable.StartRoutine(placeable.DelayedDestroy());
    // The object lives on until the next frame, after which the reference to it turns null by
    // itself.
    EXPECT_TRUE(object);
    RunFrames(1);
    EXPECT_FALSE(object);
}

TEST_F(TrackSegmentTest, DespawningReturnsEverythingToThePools) {
    const auto countSpawned = [] {
        int spawned = 0;
        for (vxPrefabPool* pools :
             {TrackResourcesManager::TrackPools(), TrackResourcesManager::ObjectPools()}) {
            for (const auto& child : pools->Owner().Children())
                spawned += pools->GetState(child.get()) == vxPrefabPool::SpawnState::Spawned;
        }
        return spawned;
    };
    // Laid pieces leave the pool's object and come back when they are despawned, so an equal count
    // shows that none was lost or added. Instances that stay there while in use would not change
    // this number, which is why countSpawned checks the states too.
    const std::size_t free = TrackResourcesManager::TrackPools()->Owner().Children().size();
    Lay(hoopAndCrab);
    EXPECT_LT(TrackResourcesManager::TrackPools()->Owner().Children().size(), free);
    MainTrack().Clear();
    EXPECT_EQ(TrackResourcesManager::TrackPools()->Owner().Children().size(), free);
    EXPECT_EQ(countSpawned(), 0);
    EXPECT_TRUE(MainTrack().Sections().empty());
}

} // namespace
