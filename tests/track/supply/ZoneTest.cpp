#include "tests/track/TrackWorld.h"

#include "platform/objects/Random.h"
#include "tests/TestFolder.h"

namespace {

using namespace Zephrun;

class ZoneTest : public TrackWorld {
protected:
    ZoneTest() {
        Wait(Resources().UnLoadZone());
        Wait(Resources().LoadZone(0, {"Zone1", "Zone2", "Zone1"}));
    }

    static TrackResourcesManager& Resources() { return *TrackResourcesManager::Instance(); }
    void Wait(Routine routine) {
        const RoutineHandle running = Builder().StartRoutine(std::move(routine));
        while (running.IsRunning()) RunFrames(1);
    }
    static std::map<std::string, int> CountInstances() {
        std::map<std::string, int> counts;
        for (const auto& child : TrackResourcesManager::TrackPools()->Owner().Children()) {
            ++counts[child->Name().substr(0, child->Name().find(" ("))];
        }
        return counts;
    }
};

TEST_F(ZoneTest, CyclesThroughTheZoneList) {
    EXPECT_EQ(Resources().GetNextZone(), 1);
    EXPECT_TRUE(Resources().RebaseZone({"Zone4", "Zone2", "Zone1", "Zone1"}));
    EXPECT_EQ(Resources().GetNextZone(), 3);
    EXPECT_FALSE(Resources().RebaseZone({"Zone4"}));
    EXPECT_TRUE(Resources().RebaseZone({"Zone2", "Zone1"}));
    EXPECT_EQ(Resources().GetNextZone(), 0);
}

TEST_F(ZoneTest, SizesPoolsByTheTypeOfModel) {
    std::map<std::string, int> counts = CountInstances();
    const std::pair<const char*, int> cases[] = {
        {"straight", 24}, {"straight second", 12}, {"up", 12},  {"up second", 6},
        {"turn", 3},      {"tunnel", 27},          {"low", 12}, {"bar", 3},
        {"blocker", 6},   {"meadow", 4},           {"gate", 1},
    };
    for (const auto& [model, count] : cases) EXPECT_EQ(counts[model], count) << model;
}

TEST_F(ZoneTest, UnloadingRemovesAllOfTheZonesAssets) {
    const std::map<std::string, int> before = CountInstances();
    const std::size_t templateCount = m_engine.TemplateScene().Roots().size();
    Wait(Resources().UnLoadZone());
    EXPECT_FALSE(TrackResourcesManager::IsLoaded());
    EXPECT_EQ(Resources().Pieces().size(), 3u);
    EXPECT_EQ(CountInstances().size(), 8u); // the common models, segments and sections
    EXPECT_EQ(m_engine.TemplateScene().Roots().size(), templateCount - 3);
    Wait(Resources().LoadZone(1, Resources().CurrentZones()));
    EXPECT_EQ(CountInstances(), before);
    EXPECT_EQ(Resources().CurrentZoneID(), "Zone2");
}

TEST_F(ZoneTest, FallsBackToAnotherZoneForMissingData) {
    const TestFolder folder;
    std::filesystem::create_directory(folder / "zones");
    std::ofstream(folder / "zones/Empty_tracks_data.xml") << "<object/>";
    std::ofstream(folder / "zones/Zone2_tracks_data.xml")
        << "<use template='zone/pieces'><piece name='pathless'/></use>";
    platform::Resources::AddFolder(folder.Path());
    const std::map<std::string, int> whole = CountInstances();
    const std::pair<int, std::vector<std::string>> cases[] = {
        {0, {"Nowhere"}}, {0, {"Empty"}}, {0, {"Zone2"}}, {5, {"Zone1"}}, {0, {}}};
    for (const auto& [index, zones] : cases) {
        Wait(Resources().UnLoadZone());
        Wait(Resources().LoadZone(index, zones));
        EXPECT_TRUE(TrackResourcesManager::IsLoaded());
        EXPECT_EQ(CountInstances(), whole) << Resources().CurrentZoneID();
        EXPECT_EQ(TakeErrors().size(), 1u) << Resources().CurrentZoneID();
    }
}

TEST_F(ZoneTest, ABossOverridesTheSpeedLadderWhileItExists) {
    SpeedDescriptor* standard = Resources().GetSpeedDescriptor();
    SpeedDescriptor& boss = Object::Make("boss").Add<SpeedDescriptor>();
    Resources().OverrideSpeedDescriptor(&boss);
    EXPECT_EQ(Resources().GetSpeedDescriptor(), &boss);
    Object::DestroyNow(&boss.Owner());
    EXPECT_EQ(Resources().GetSpeedDescriptor(), standard);
}

TEST_F(ZoneTest, NeverUsesTheSameSceneryTwiceInARow) {
    ScenicGenerator& generator = *ScenicGenerator::Instance();
    std::string last;
    std::map<std::string, int> counts;
    for (int i = 0; i < 40; ++i) {
        ScenicSegment* scenic = generator.GetNextScenicSegment(ScenicSegment::Type::Straight);
        ASSERT_TRUE(scenic);
        EXPECT_NE(scenic->Name(), last);
        last = scenic->Name();
        ++counts[last];
        ScenicGenerator::DespawnScenic(*scenic);
    }
    EXPECT_EQ(counts.size(), 2u);
    EXPECT_EQ(counts[last], 20);
    EXPECT_FALSE(generator.GetNextScenicSegment(ScenicSegment::Type::Fork));
    EXPECT_EQ(TakeErrors().size(), 1u);
}

} // namespace
