#include "app/GameHost.h"
#include "core/events/PQEventDispatch.h"
#include "platform/animation/Animation.h"
#include "platform/data/Resources.h"
#include "platform/objects/Layers.h"
#include "platform/physics/Physics.h"
#include "platform/text/Format.h"
#include "platform/world/MeshRenderer.h"
#include "platform/world/World.h"
#include "presentation/world/SkyboxController.h"
#include "runner/character/Team.h"
#include "shell/LayerNames.h"
#include "tests/AllocationCount.h"
#include "tests/platform/EngineTest.h"
#include "tests/track/AuthoredObject.h"
#include "track/builder/TracksManager.h"
#include "track/supply/TrackResourcesManager.h"

#include <set>

namespace {

using namespace Zephrun;

// Runs RoadTour on the game's real track data.
class EndlessRoad : public EngineTest {
protected:
    // After this time in a zone, its pools must no longer grow.
    static constexpr int secondsToWarmUp = 120;

    EndlessRoad() {
        GameHost::AddDataFolders();
        Layers::SetNames(LayerNames::All);
        m_engine.AddModule<Physics>();
        m_engine.AddModule<Animation>();
        Random::Seed(GTEST_FLAG_GET(random_seed)); // fixed unless --gtest_random_seed is given
    }
    ~EndlessRoad() override { Resources::Reset(); }

    static TracksManager& Builder() { return *TracksManager::Instance(); }
    static Track& MainTrack() { return *Builder().GetTrack(Track::Type::Main); }
    static float Z(const Component& component) { return component.Owner().Position().z; }

    template <class T>
    static std::size_t Count() {
        return Scenes::FindAll<T>(Object::Include::Inactive).size();
    }
    static std::size_t CountInstances() {
        return Count<TrackSection>() + Count<TrackSegment>() + Count<TrackPiece>() + Count<TrackPlaceable>() +
               Count<ScenicSegment>();
    }

    void Tour(int seconds, int secondsInZone) {
        InstantiateXml(Format("<use template='debug/road_tour' m_secondsInZone='{0}'/>", secondsInZone));
        for (int frame = 0; frame < 300 && !Team::RunningCharacter(); ++frame) RunFrames(1);
        ASSERT_TRUE(Team::RunningCharacter());
        EnterZone();
        for (double end = Time::Scaled() + seconds; Time::Scaled() < end && !HasFailure();) {
            RunFrame();
            if (Builder().IsLoading()) ChangeZone();
            CheckRoad();
        }
    }

    void RunFrame() {
        const Character& character = *Team::RunningCharacter();
        const float before = Z(character);
        const int length = MainTrack().TrackLength();
        const AllocationCount allocations;
        RunFrames(1);
        if (Builder().IsLoading()) return;
        if (allocations.SinceStart() > 0 && Time::Scaled() < m_enteredZone + secondsToWarmUp) {
            m_instances = CountInstances();
        } else if (allocations.SinceStart() > 0) {
            // A vector may outgrow its capacity, and a tunnel has its own lighting, but no pool may grow.
            EXPECT_LE(++m_allocatingFrames, 15) << "at " << Time::Scaled();
            EXPECT_EQ(CountInstances(), m_instances) << "at " << Time::Scaled();
        }
        // Crossing into the next segment loses at most one step of movement.
        const float moved = Z(character) - before;
        if (moved < -10)
            ++m_originResets;
        else
            EXPECT_NEAR(moved, character.CurrentBaseSpeed() * Time::Delta(), 0.5f) << "at " << Time::Scaled();
        m_laneChanges += character.TrackRunner()->ChangingLanesComplete();
        if (MainTrack().TrackLength() > length) RecordSection();
    }

    void RecordSection() {
        const Object& section = MainTrack().GetLastSegment()->Section()->Owner();
        if (section.Get<TrackSection>()->Segments().size() > 1) return;
        const std::string name = section.Name().substr(std::strlen("Section: "));
        for (const Ref<TemplateSection>& prototype : TemplateGroups::Load(TemplateGroups::Group::Main)) {
            if (prototype->Name() != name) continue;
            EXPECT_TRUE(prototype->IsForDifficulty(TrackGenerator::CurrentDifficulty())) << name;
            m_sections.insert(name);
        }
    }

    static void CheckRoad() {
        const Character& character = *Team::RunningCharacter();
        const std::vector<Ref<TrackSegment>>& segments = MainTrack().Segments();
        ASSERT_TRUE(character.CurrentSegment() && character.CurrentPiece());
        EXPECT_LE(Builder().NumberOfSegmentsBehindOnMainTrack(*character.CurrentSegment()), 3);
        const bool isInTunnel = character.CurrentSegment()->SegmentType() == TrackSegment::Type::Tunnel;
        EXPECT_GE(Builder().NumberOfSegmentsAheadOnMainTrack(*character.CurrentSegment()),
                  isInTunnel ? 3 : 6);
        EXPECT_LE(segments.size(), 9u);
        for (std::size_t i = 1; i < segments.size(); ++i)
            EXPECT_NEAR(Z(*segments[i]) - Z(*segments[i - 1]), 30, 0.01f) << segments[i]->Name();
        EXPECT_LT(Z(character), 2000);
    }

    void ChangeZone() {
        for (int frame = 0; frame < 60 && Builder().IsLoading(); ++frame) RunFrames(1);
        ASSERT_FALSE(Builder().IsLoading());
        for (const Ref<Component>& left : m_zoneComponents) ASSERT_FALSE(left) << left->Name();
        EXPECT_EQ(m_engine.TemplateScene().Roots().size(), m_loadedFiles);
        EnterZone();
    }

    void EnterZone() {
        m_zones.push_back(TrackResourcesManager::Instance()->CurrentZoneID());
        m_enteredZone = Time::Scaled();
        m_loadedFiles = m_engine.TemplateScene().Roots().size();
        m_instances = CountInstances();
        m_allocatingFrames = 0;
        m_zoneComponents.clear();
        for (TrackPiece* piece : Scenes::FindAll<TrackPiece>(Object::Include::Inactive)) {
            const bool isPooled = TrackResourcesManager::TrackPools()->GetState(&piece->Owner()) !=
                                  vxPrefabPool::SpawnState::Unknown;
            if (isPooled && !piece->IsCommon()) m_zoneComponents.push_back(piece);
        }
        for (TrackObstacle* obstacle :
             TrackResourcesManager::TrackPools()->Owner().GetAllInSubtree<TrackObstacle>(
                 Object::Include::Inactive)) {
            if (!obstacle->IsPartOfGround()) m_zoneComponents.push_back(obstacle);
        }
        for (ScenicSegment* scenic : Scenes::FindAll<ScenicSegment>()) m_zoneComponents.push_back(scenic);
        SkyboxController* sky = Scenes::FindFirst<SkyboxController>();
        ASSERT_TRUE(sky);
        m_zoneComponents.push_back(sky);
        sky->SetEnabled(false); // no renderer consumes its draw items here
    }

    std::vector<std::string> m_zones;
    std::set<std::string> m_sections;
    int m_originResets = 0;
    int m_laneChanges = 0;

private:
    double m_enteredZone = 0;
    std::size_t m_loadedFiles = 0;
    std::size_t m_instances = 0;
    int m_allocatingFrames = 0;
    std::vector<Ref<Component>> m_zoneComponents;
};

TEST_F(EndlessRoad, StreamsForFourMinutes) {
    Tour(240, 200);
    EXPECT_EQ(m_zones, (std::vector<std::string>{"Zone1", "Zone4"}));
    EXPECT_EQ(Builder().GetDifficultyAtCharacterPoint(), 10);
    EXPECT_GE(m_originResets, 3);
    EXPECT_GE(m_laneChanges, 30);
    EXPECT_GE(m_sections.size(), 12u);
}

TEST_F(EndlessRoad, IsBuiltWithReducedSceneryOnALowEndDevice) {
    Scenes::Load("s_tracks"); // no optional device feature is enabled
    RunFrames(3);
    PQEventDispatch::GenerateEvent(EventNames::InitialGameLoadComplete);
    RunFrames(120);
    EXPECT_TRUE(Builder().IsReadyForRun());
    EXPECT_FALSE(Scenes::FindFirst<SkyboxController>());
    EXPECT_TRUE(World::Sky());
    // Only the ground of the scenery remains.
    for (const ScenicSegment* scenic : Scenes::FindAll<ScenicSegment>()) {
        const std::vector<MeshRenderer*> models = scenic->Owner().GetAllInSubtree<MeshRenderer>();
        EXPECT_FALSE(models.empty()) << scenic->Name();
        for (const MeshRenderer* model : models) EXPECT_NE(model->Owner().Layer(), 0) << scenic->Name();
    }
}

// Too slow for every run. Start it with: GTEST_ALSO_RUN_DISABLED_TESTS=1 ./test HalfAnHour
TEST_F(EndlessRoad, DISABLED_StreamsForHalfAnHour) {
    Tour(1800, 260);
    EXPECT_EQ(m_zones, (std::vector<std::string>{"Zone1", "Zone4", "Zone2", "Zone1", "Zone4_valentines",
                                                 "Zone2", "Zone1"}));
    EXPECT_GE(m_originResets, 24);
    EXPECT_GE(m_sections.size(), 17u);
}

} // namespace
