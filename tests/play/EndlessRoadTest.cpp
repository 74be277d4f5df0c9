#include "presentation/world/SkyboxController.h"
#include "tests/Autopilot.h"
#include "tests/RunTest.h"
#include "track/builder/TracksManager.h"
#include "track/supply/TrackResourcesManager.h"

#include <set>

namespace {

using namespace Zephrun;

// The autopilot plays the real road with a team of three, and the road is checked in every frame.
class EndlessRoad : public RunTest {
protected:
    EndlessRoad() : RunTest(GTEST_FLAG_GET(random_seed) + 1) {} // fixed unless --gtest_random_seed is given

    static TracksManager& Builder() { return *TracksManager::Instance(); }
    static Track& MainTrack() { return *Builder().GetTrack(Track::Type::Main); }

    void Tour(std::size_t zones) {
        Start();
        SetTeam(Courier::Brakka, Courier::Velko, Courier::Umbrik);
        StartRun();
        EnterZone();
        Autopilot autopilot(*this);
        while (!HasFailure() && (m_zones.size() < zones || IsInTunnel())) {
            const int length = MainTrack().TrackLength();
            Runner().SetShieldMode(false); // it would hide a hit
            autopilot.Step();
            if (Builder().IsLoading()) ChangeZone();
            if (MainTrack().TrackLength() > length) RecordSection();
            CheckRoad();
        }
    }

    std::vector<std::string> m_zones;
    std::set<std::string> m_sections;
    std::set<Courier> m_runners;
    std::set<Track::Type> m_tracks;

private:
    static bool IsInTunnel() {
        return Runner().CurrentSegment()->SegmentType() == TrackSegment::Type::Tunnel;
    }

    void RecordSection() {
        const Object& section = MainTrack().GetLastSegment()->Section()->Owner();
        if (section.Get<TrackSection>()->Segments().size() > 1) return;
        const std::string name = section.Name().substr(std::strlen("Section: "));
        for (const Ref<TemplateSection>& prototype : TemplateGroups::Load(TemplateGroups::Group::Main)) {
            if (prototype->Name() != name || prototype->IsGroundRails() || prototype->IsTunnelExit())
                continue;
            EXPECT_TRUE(prototype->IsForDifficulty(TrackGenerator::CurrentDifficulty())) << name;
            m_sections.insert(name);
        }
    }

    void CheckRoad() {
        ASSERT_FALSE(Movement().IsDeadState() || Runner().Invincibility().Invincible())
            << "hurt on " << Whereabouts();
        ASSERT_LT(Time::Scaled(), m_enteredZone + 240) << "no tunnel comes";
        const TrackSegment* segment = Runner().CurrentSegment();
        ASSERT_TRUE(segment) << "after " << Whereabouts();
        m_runners.insert(Team::Instance()->CurrentCharacterType());
        m_tracks.insert(Runner().CurrentTrack()->TrackType());
        EXPECT_LE(MainTrack().Segments().size(), 9u);
        EXPECT_LT(glm::length(Runner().CurrentPosition()), 3000);
        if (Runner().CurrentTrack() != &MainTrack() || IsInTunnel() || segment->IsFork()) return;
        EXPECT_LE(Builder().NumberOfSegmentsBehindOnMainTrack(*segment), 4) << Whereabouts();
        EXPECT_GE(Builder().NumberOfSegmentsAheadOnMainTrack(*segment), 4) << Whereabouts();
    }

    void ChangeZone() {
        RunUntil([] { return Team::Instance()->TeamSwapState() == Team::SwapState::None; });
        for (const Ref<Component>& left : m_zoneComponents) ASSERT_FALSE(left) << left->Name();
        EnterZone();
    }

    // Remembers what must be gone after the next zone change.
    void EnterZone() {
        m_zones.push_back(TrackResourcesManager::Instance()->CurrentZoneID());
        m_enteredZone = Time::Scaled();
        m_zoneComponents.clear();
        const vxPrefabPool& pools = *TrackResourcesManager::TrackPools();
        for (TrackPiece* piece : Scenes::FindAll<TrackPiece>(Object::Include::Inactive)) {
            const bool isPooled = pools.GetState(&piece->Owner()) != vxPrefabPool::SpawnState::Unknown;
            if (isPooled && !piece->IsCommon()) m_zoneComponents.push_back(piece);
        }
        for (TrackObstacle* obstacle :
             pools.Owner().GetAllInSubtree<TrackObstacle>(Object::Include::Inactive)) {
            if (!obstacle->IsPartOfGround()) m_zoneComponents.push_back(obstacle);
        }
        for (ScenicSegment* scenic : Scenes::FindAll<ScenicSegment>()) m_zoneComponents.push_back(scenic);
        m_zoneComponents.push_back(Scenes::FindFirst<SkyboxController>());
        ASSERT_TRUE(m_zoneComponents.back());
    }

    double m_enteredZone = 0;
    std::vector<Ref<Component>> m_zoneComponents;
};

TEST_F(EndlessRoad, TheAutopilotRidesAllOfItUnhurt) {
#ifdef __SANITIZE_ADDRESS__
    Tour(2);
#else
    Tour(13);
    EXPECT_EQ(std::set(m_zones.begin(), m_zones.end()).size(), 4u);
    EXPECT_EQ(Builder().GetDifficultyAtCharacterPoint(), 10);
    EXPECT_GE(m_sections.size(), 17u);
    EXPECT_EQ(m_runners.size(), 3u);
    EXPECT_EQ(m_tracks.size(), 3u);
#endif
    EXPECT_EQ(std::ranges::adjacent_find(m_zones), m_zones.end()) << "a tunnel led into the same zone";
}

} // namespace
