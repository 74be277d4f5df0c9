#include "runner/character/CharacterDefaultParameters.h"
#include "tests/Autopilot.h"
#include "tests/RunTest.h"
#include "tests/track/AuthoredObject.h"
#include "track/builder/TracksManager.h"
#include "track/segments/TrackSection.h"
#include "track/supply/TrackResourcesManager.h"

#include <set>

namespace {

using namespace Zephrun;

// Plays the main track's sections one by one, with plain road between them.
class Sections : public RunTest {
protected:
    using Lane = TrackPiece::Lane;
    struct Trial {
        Ref<TemplateSection> Section;
        float Speed;
        Lane EntryLane;
    };

    Sections() {
        Start();
        m_ladder = TrackResourcesManager::Instance()->GetSpeedDescriptor()->m_speeds;
    }

    // The sections that the generator chooses from at random.
    static std::vector<Ref<TemplateSection>> NormalSections() {
        std::vector<Ref<TemplateSection>> sections = TemplateGroups::Load(TemplateGroups::Group::Main);
        std::erase_if(sections, [](const auto& section) {
            return section->IsGroundRails() || section->IsTunnelExit();
        });
        return sections;
    }
    // The sanitised game is too slow for all of them. `./test --optimised play` plays every section.
    static std::vector<Ref<TemplateSection>> SectionsToPlay() {
        std::vector<Ref<TemplateSection>> sections = NormalSections();
#ifdef __SANITIZE_ADDRESS__
        std::erase_if(sections, [index = 0](const auto&) mutable { return index++ % 12 != 0; });
#endif
        return sections;
    }
    float LowestSpeed(const TemplateSection& section) const {
        return m_ladder.at(static_cast<std::size_t>(section.DifficultyMin()) - 1).m_minSpeed;
    }
    float HighestSpeed(const TemplateSection& section) const {
        return m_ladder.at(static_cast<std::size_t>(section.DifficultyMax()) - 1).m_MaxSpeed;
    }

    void LayTrials(const std::vector<Trial>& trials) {
        SetInvincible(true);
        StartRun();
        m_plain =
            ReadXmlTemplate(R"(<section name="Between"><segment name="A-1"/><segment name="A-2"/></section>)")
                .Get<TemplateSection>();
        TemplateGroups::TemplateSectionList road;
        for (const Trial& trial : trials) road.insert(road.end(), {m_plain, trial.Section});
        TracksManager::Instance()->SetOrderedGameplayForTrack(Track::Type::Main, road, false, true);
        RunUntil([&] { return IsOn(*m_plain); });
    }

    // Returns where the runner was hurt, or nothing if it got through the section.
    std::optional<std::string> Play(const Trial& trial, const std::function<void()>& step) {
        SetRunSpeed(trial.Speed);
        while (!IsOn(*trial.Section)) SteerTo(trial.EntryLane, step);
        Runner().Invincibility().Reset();
        SetInvincible(false);
        std::optional<std::string> hit;
        while (!IsOn(*m_plain) || Runner().isInAir()) {
            Runner().SetShieldMode(false);
            Score().SetCurrentHeldRings(1);
            step();
            // A stumble shows in the invincibility. The rings do not show it: the same frame may bring new
            // ones.
            if (hit || (!Movement().IsDeadState() && !Runner().Invincibility().Invincible())) continue;
            hit = Whereabouts();
            SetInvincible(true);
            if (Movement().IsDeadState()) Movement().ResurrectNoDialog();
        }
        return hit;
    }

private:
    static void SetInvincible(bool isInvincible) {
        CharacterDefaultParameters::Instance()->m_characterParameters.m_debugInvincible = isInvincible;
    }
    static bool IsOn(const TemplateSection& section) {
        return Runner().CurrentSegment()->Section()->Name() == "Section: " + section.Name();
    }
    // Steers during the first plain segment, and hands over to the player during the second.
    void SteerTo(Lane lane, const std::function<void()>& step) {
        const TrackRunner& lanes = *Runner().TrackRunner();
        const TrackSegment* segment = Runner().CurrentSegment();
        if (segment != segment->Section()->Segments().front().Get()) return step();
        if (lanes.ChangingLanes() || lanes.GetCurrentLane() == lane) return RunFrame();
        Swipe(lane < lanes.GetCurrentLane() ? Direction::Left : Direction::Right);
    }

    std::vector<SpeedDescriptor::SpeedHolder> m_ladder;
    Ref<TemplateSection> m_plain;
};

TEST_F(Sections, CanBePassedWithoutAHitFromEveryLaneAtBothEndsOfTheirSpeedRange) {
    std::vector<Trial> trials;
    for (const Ref<TemplateSection>& section : SectionsToPlay()) {
        for (const float speed : {LowestSpeed(*section), HighestSpeed(*section)}) {
            for (const Lane lane : {Lane::Left, Lane::Middle, Lane::Right})
                trials.push_back({section, speed, lane});
        }
    }
    LayTrials(trials);
    Autopilot autopilot(*this);
    for (const Trial& trial : trials) {
        if (const auto hit = Play(trial, [&] { autopilot.Step(); }))
            ADD_FAILURE() << *hit << ", speed " << trial.Speed << ", from the lane "
                          << EnumName(trial.EntryLane);
    }
}

TEST_F(Sections, HurtARunnerWhoDoesNothing) {
    std::vector<Trial> trials;
    for (const Ref<TemplateSection>& section : SectionsToPlay()) {
        for (const float speed : {LowestSpeed(*section), HighestSpeed(*section)})
            trials.push_back({section, speed, Lane::Middle});
    }
    LayTrials(trials);
    for (const Trial& trial : trials)
        EXPECT_TRUE(Play(trial, [&] { RunFrame(); }))
            << trial.Section->Name() << " at the speed " << trial.Speed;
}

TEST_F(Sections, OfferTenChoicesAtEveryDifficultyAndUseTheWholeKit) {
    const std::vector<Ref<TemplateSection>> sections = NormalSections();
    EXPECT_GE(sections.size(), 50u);
    for (float difficulty = 1; difficulty <= 10; ++difficulty) {
        const auto fits = [&](const Ref<TemplateSection>& section) {
            return section->IsForDifficulty(difficulty);
        };
        EXPECT_GE(std::ranges::count_if(sections, fits), 10) << "at difficulty " << difficulty;
    }

    std::set<TrackPiece::Type> slopes;
    std::set<int> levels;
    std::set<TrackObstacle::Type> obstacles;
    std::set<TrackObstacle::Placement> placements;
    for (const Ref<TemplateSection>& section : sections) {
        for (const TrackPiece* piece :
             section->Owner().GetAllInSubtree<TrackPiece>(Object::Include::Inactive)) {
            if (TrackPiece::IsSlope(piece->PieceType(), false)) slopes.insert(piece->PieceType());
            levels.insert(piece->Level());
        }
        for (const auto* obstacle :
             section->Owner().GetAllInSubtree<TrackObstacle>(Object::Include::Inactive)) {
            obstacles.insert(obstacle->m_type);
            placements.insert(obstacle->m_placement);
        }
    }
    EXPECT_EQ(slopes.size(), 8u);
    EXPECT_EQ(levels, (std::set{-1, 0, 1, 2}));
    EXPECT_EQ(obstacles.size(), 8u) << "all but the decorations, which the track adds itself";
    EXPECT_EQ(placements.size(), 5u);
}

} // namespace
