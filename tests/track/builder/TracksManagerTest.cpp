/*
 * Takes the track builder through the stages of a run: laying the start, streaming the road,
 * replacing it at a zone change and rebuilding it for the next run. BuildTrack comes first,
 * StartRun adds the moving character where one is needed, and RunFrames advances the routines that
 * lay segments over several frames. Zone changes and resets take several frames too, so the tests
 * poll IsLoading or IsReadyForRun before they look at the result. What they compare is shared
 * state: the main track's segments, the pooled scenery and the managers behind Instance().
 */
#include "tests/AllocationCount.h"
#include "tests/track/TrackWorld.h"

#include "platform/objects/Random.h"
#include "platform/objects/Time.h"

namespace {

using namespace Zephrun;

class TracksManagerTest : public TrackWorld {
protected:
    static float Z(const Component& component) { return component.Owner().Position().z; }
    // Spawned scenery remains a child of the pool's object, next to instances that wait for use,
    // so the state has to be checked as well. Sorting makes the result independent of the order of
    // the children.
    static std::vector<float> SceneryPositions() {
        std::vector<float> positions;
        vxPrefabPool& pools = *TrackResourcesManager::TrackPools();
        for (const auto& child : pools.Owner().Children()) {
            if (child->Get<ScenicSegment>() &&
                pools.GetState(child.get()) == vxPrefabPool::SpawnState::Spawned)
                positions.push_back(child->Position().z);
        }
        std::ranges::sort(positions);
        return positions;
    }
    // Starts a run and advances until the character is inside an endless tunnel.
    Character& RunIntoTunnel() {
        // The section has to be set before the run starts. Segments that are already laid stay in
        // front of it, which is why the character must first run up to the tunnel.
        MainGenerator().SetGenerationToSpecific(
            MakeSection("<segment m_type='Tunnel' Lanes='Tunnel, Tunnel, Tunnel'/>"), 0, true);
        Character& character = StartRun();
        while (character.CurrentSegment()->SegmentType() != TrackSegment::Type::Tunnel) RunFrames(1);
        return character;
    }
};

TEST_F(TracksManagerTest, BuildsTheStartOfTheTrack) {
    BuildTrack();
    // The two start segments, plus the visible count minus one.
    EXPECT_EQ(MainTrack().Segments().size(), 7u);
    EXPECT_EQ(MainTrack().Segments()[1]->Name(), "1-Plain-Start");
    // Seven segments of 30 units start at 0, 30 and so on, so the last one starts at 6 * 30 = 180.
    EXPECT_EQ(Z(*MainTrack().GetLastSegment()), 180);
    // The first piece of scenery covers six segments, the others four.
    EXPECT_EQ(SceneryPositions(), (std::vector<float>{0, 180}));
}

TEST_F(TracksManagerTest, StreamsAnEndlessRoad) {
    // A fixed seed makes the random choice of sections repeatable. Whether rails turn up within
    // the two minutes depends on it.
    Random::Seed(4);
    BuildTrack();
    Character& character = StartRun();
    bool hasSeenRails = false;
    const auto run = [&](int seconds) {
        for (int frame = 0; frame < 60 * seconds; ++frame) {
            RunFrames(1);
            TrackRunner& runner = *character.TrackRunner();
            // The direction alternates between the values 0 and 1: frame 0 gives 0, frame 80 gives
            // 1 and frame 160 gives 0 again.
            if (frame % 80 == 0)
                runner.SwitchLanes(static_cast<TrackRunner::Direction>(frame / 80 % 2), false);
            hasSeenRails |= character.isOnRails();
            ASSERT_TRUE(runner.LaneValid()) << frame;
            ASSERT_GE(MainTrack().Segments().size(), 4u) << frame;
            ASSERT_LE(MainTrack().Segments().size(), 7u) << frame;
            // The world moves back to the origin every 20 seconds.
            ASSERT_LT(Z(character), 600) << frame;
        }
    };
    run(120);
    EXPECT_TRUE(hasSeenRails);
    EXPECT_EQ(Builder().GetDifficultyAtCharacterPoint(), 2);
    EXPECT_EQ(TrackGenerator::CurrentDifficulty(), 2);
    EXPECT_GT(MainTrack().TrackLength(), 80);
    // Counting starts after two minutes, when pools and buffers have had time to grow. From then
    // on a further 20 seconds of road must not allocate at all.
    const AllocationCount allocations;
    run(20);
    EXPECT_EQ(allocations.SinceStart(), 0);
}

TEST_F(TracksManagerTest, KeepsUpAtALowFrameRate) {
    BuildTrack();
    TrackResourcesManager::Instance()->GetSpeedDescriptor()->IncreaseProgress(40);
    const Character& character = StartRun();
    for (int frame = 0; frame < 300; ++frame) {
        // Each frame lasts 0.3 seconds, so the loop covers 90 seconds. At 20 units per second, for
        // example, the character would advance 6 units in a single frame.
        RunFrames(1, 0.3);
        ASSERT_TRUE(character.CurrentSegment()) << frame;
        ASSERT_GE(Builder().NumberOfSegmentsAheadOnMainTrack(*character.CurrentSegment()), 4) << frame;
    }
}

TEST_F(TracksManagerTest, RepeatsTheStartSectionWhenNoOtherCanBeLaid) {
    MainGenerator().OverrideTemplates({&MakeSection("")}, true);
    BuildTrack();
    const Character& character = StartRun();
    RunFrames(60 * 30);
    EXPECT_TRUE(character.TrackRunner()->LaneValid());
    // The empty section is the sole template on offer for 30 seconds, yet the message must appear
    // once and not at each new attempt to lay it.
    EXPECT_EQ(TakeErrors(), std::vector<std::string>{"The section \"Test\" has no segments and is skipped"});
}

TEST_F(TracksManagerTest, EditorModeSkipsTheStartAndFixesTheDifficulty) {
    TracksManager::GeneratingFromEditor() = true;
    // The override counts from 0 and the difficulty from 1, so the value 1 is expected as
    // difficulty 2 below.
    TrackResourcesManager::Instance()->GetSpeedDescriptor()->m_overrideLevel = 1;
    Builder().SetOrderedGameplayForTrack(Track::Type::Main, {&MakeSection("<segment name='Own-'/>")}, true,
                                         true);
    BuildTrack();
    // The name joins the segment's number, its own name "Own-" and the name of its section,
    // "Test".
    EXPECT_EQ(MainTrack().Segments()[0]->Name(), "0-Own-Test");
    StartRun();
    RunFrames(2);
    EXPECT_EQ(Builder().GetDifficultyAtCharacterPoint(), 2);
}

TEST_F(TracksManagerTest, ChangesTheZoneInATunnel) {
    BuildTrack();
    Character& character = RunIntoTunnel();
    const float speed = character.CurrentBaseSpeed();
    const std::string zone = TrackResourcesManager::Instance()->CurrentZoneID();
    // The team swap freezes the game, even while a segment is being assembled.
    while (MainTrack().Segments().size() > 6) RunFrames(1);
    // The track has just dropped from seven segments to six. Two frames later the replacement is
    // in the making, so the freeze meets a segment that is not finished.
    RunFrames(2);
    Time::SetScale(0);
    PQEventDispatch::GenerateEvent(EventNames::ChangeZone);
    EXPECT_TRUE(Builder().IsLoading());
    // Read between the two requests. If the second one were not ignored, the zone reached at the
    // end could differ from this index.
    const int next = TrackResourcesManager::Instance()->GetNextZone();
    PQEventDispatch::GenerateEvent(EventNames::ChangeZone); // the second request is ignored
    for (int frame = 0; frame < 60 && Builder().IsLoading(); ++frame) RunFrames(1);
    ASSERT_FALSE(Builder().IsLoading());
    EXPECT_NE(TrackResourcesManager::Instance()->CurrentZoneID(), zone);
    EXPECT_EQ(TrackResourcesManager::Instance()->CurrentZoneIndex(), next);
    EXPECT_EQ(MainTrack().Segments()[0]->SegmentType(), TrackSegment::Type::Tunnel);
    EXPECT_EQ(MainTrack().Segments()[0]->Owner().Position(), glm::vec3(0));
    EXPECT_LT(Z(character), 30);

    // While the game is frozen, trimmed segments are not replaced.
    MainTrack().RemoveTunnelSegmentsUntil(4, *character.CurrentSegment());
    RunFrames(20);
    // The limit of 4 leaves three segments ahead of the character's own. The count must still be
    // three after 20 frames with the time scale at 0.
    EXPECT_EQ(Builder().NumberOfSegmentsAheadOnMainTrack(*character.CurrentSegment()), 3);

    Time::SetScale(1);
    MainGenerator().GenerateTunnelExit();
    RunFrames(120);
    EXPECT_EQ(character.CurrentBaseSpeed(), speed); // the speed does not rise in a tunnel
    RunFrames(1200);
    EXPECT_GT(character.CurrentBaseSpeed(), speed);
    EXPECT_TRUE(character.TrackRunner()->LaneValid());
}

TEST_F(TracksManagerTest, TheLandBeginsAtTheTunnelsEndAlsoAfterASecondZoneChange) {
    BuildTrack();
    Lay("<segment m_type='Tunnel' Lanes='Tunnel, Tunnel, Tunnel'/>");
    // After the first change the land is laid for 4 segments, but only the first of them exists.
    for (int change = 0; change < 2; ++change) {
        PQEventDispatch::GenerateEvent(EventNames::ChangeZone);
        while (Builder().IsLoading() || MainTrack().Segments().size() < 2) RunFrames(1);
        // The tunnel fills the units from 0 to 30, so the land has to start at 30. Scenery left
        // over from the first change would show up as a further number in the second round.
        EXPECT_EQ(SceneryPositions(), std::vector<float>{30}) << change;
    }
}

TEST_F(TracksManagerTest, AZoneChangeKeepsOnlyTheTunnelWithoutItsObstacles) {
    BuildTrack();
    const std::string low = "<obstacle m_type='Low' m_lane='Left'/></segment>";
    Lay("<segment m_type='Tunnel' Lanes='Tunnel, Tunnel, Tunnel'>" + low + "<segment>" + low);
    // With time stopped no new road follows the tunnel, so the number of segments shows exactly
    // what the change has kept.
    Time::SetScale(0);
    PQEventDispatch::GenerateEvent(EventNames::ChangeZone);
    RunFrames(30);
    ASSERT_EQ(MainTrack().Segments().size(), 1u);
    EXPECT_TRUE(MainTrack().Segments()[0]->TrackObstacles().empty());
}

TEST_F(TracksManagerTest, AZoneChangeClearsTheSideTracks) {
    BuildTrack();
    TemplateSection& section = MakeSection("<segment><obstacle m_type='Low' m_lane='Left'/></segment>");
    for (const Track::Type type : {Track::Type::Rails, Track::Type::Grapplex}) {
        TrackGenerator& generator = *Builder().GetTrackGenerator(type);
        generator.SetGenerationToSpecific(section, 1, true);
        Builder().StartRoutine(generator.GenerateNextSegment(Lane::Middle, false, true));
        // No frame has passed since the routine was started, so it must place the obstacle before
        // it waits for the first time.
        ASSERT_EQ(Builder().GetTrack(type)->GetLastSegment()->TrackObstacles().size(), 1u);
    }
    PQEventDispatch::GenerateEvent(EventNames::ChangeZone);
    RunFrames(30);
    ASSERT_FALSE(Builder().IsLoading());
    for (const Track::Type type : {Track::Type::Rails, Track::Type::Grapplex}) {
        EXPECT_TRUE(Builder().GetTrack(type)->Segments().empty());
        // This would crash on an obstacle that was destroyed with the old zone's pools.
        Builder().GetTrackGenerator(type)->DespawnFirstSegment();
    }
}

TEST_F(TracksManagerTest, RebuildsTheTrackForTheNextRun) {
    BuildTrack();
    Character& character = StartRun();
    RunFrames(600);
    character.MainTrackMovementController().SetEnabled(false); // as at the end of a run
    const TrackResourcesManager& resources = *TrackResourcesManager::Instance();
    const auto reset = [&](const std::vector<std::string>& zones) {
        Builder().ResetTrack(0, zones, true);
        // The reset must withdraw the ready state at once. Otherwise the loop below would end
        // immediately and the checks would see the old track.
        EXPECT_FALSE(Builder().IsReadyForRun());
        for (int frame = 0; frame < 60 && !Builder().IsReadyForRun(); ++frame) RunFrames(1);
        EXPECT_TRUE(Builder().IsReadyForRun());
        EXPECT_FALSE(Builder().IsRunning());
        EXPECT_EQ(MainTrack().Segments()[0]->SegmentNumber(), 0);
        EXPECT_EQ(MainTrack().Segments()[0]->Owner().Position(), glm::vec3(0));
        EXPECT_EQ(SceneryPositions(), (std::vector<float>{0, 180}));
        EXPECT_EQ(Builder().GetDifficultyAtCharacterPoint(), 1);
    };
    const std::string zone = resources.CurrentZoneID();
    const Object* piece = &MainTrack().Segments()[0]->GetPiece(Lane::Middle)->Owner();
    reset({"Zone1", "Zone2", "Zone4", "Zone4_valentines"});
    EXPECT_EQ(resources.CurrentZoneID(), zone);
    // The current zone may stay, so its pools must survive the reset. A piece taken from the track
    // before it is still known to them.
    EXPECT_TRUE(TrackResourcesManager::TrackPools()->GetState(piece) != vxPrefabPool::SpawnState::Unknown);
    // A list that names just one zone, and not the current one, forces the reset to load other
    // pools.
    const std::string other = zone == "Zone1" ? "Zone2" : "Zone1";
    reset({other});
    EXPECT_EQ(resources.CurrentZoneID(), other);
    // A reset requested during a zone change waits for the change to finish.
    PQEventDispatch::GenerateEvent(EventNames::ChangeZone);
    reset({zone});
    // The pending change leads away from this zone, so the reset has to have the last word.
    EXPECT_EQ(resources.CurrentZoneID(), zone);
}

} // namespace
