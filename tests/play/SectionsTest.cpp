#include "content/placeables/Enemy.h"
#include "content/placeables/Hoop.h"
#include "content/placeables/PowerUpManager.h"
#include "content/placeables/Spring.h"
#include "content/rings/LightWeightRingStreak.h"
#include "content/rings/Sequence.h"
#include "content/rings/Settings.h"
#include "presentation/boss/BossLoader.h"
#include "presentation/boss/BossMine.h"
#include "presentation/boss/BossVorbekWeaponController.h"
#include "runner/character/CharacterDefaultParameters.h"
#include "tests/Autopilot.h"
#include "tests/EventFixtures.h"
#include "tests/RoadAhead.h"
#include "tests/RunTest.h"
#include "tests/track/AuthoredObject.h"
#include "track/builder/TracksManager.h"
#include "track/segments/TrackSection.h"
#include "track/supply/TrackResourcesManager.h"
#include "ui/binding/PropertyReference.h"

#include <fstream>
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

    // `road` replaces the sections of the main track.
    explicit Sections(std::string_view road = {}) {
        if (!road.empty()) SetRoad(road);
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
    // The sections of the main track, in normal runs and in those of the live events.
    static std::vector<Ref<TemplateSection>> SectionsToPlay() {
        using enum TemplateGroups::Group;
        return SectionsToPlay({Main, UmbrikEvent, WyndieEvent, FenloEvent, PellaEvent, BrakkaEvent});
    }
    // The sanitised game is too slow for all of them. `./test --optimised play` plays every section.
    static std::vector<Ref<TemplateSection>>
    SectionsToPlay(std::initializer_list<TemplateGroups::Group> groups) {
        std::vector<Ref<TemplateSection>> sections;
        for (const TemplateGroups::Group group : groups) {
            for (const Ref<TemplateSection>& section : TemplateGroups::Load(group)) {
                const bool isNew = std::ranges::count(sections, section->Name(), &TemplateSection::Name) == 0;
                if (isNew && !section->IsTunnelExit()) sections.push_back(section); // groups share files
            }
        }
#ifdef __SANITIZE_ADDRESS__
        std::erase_if(sections, [index = 0](const auto&) mutable { return index++ % 12 != 0; });
#endif
        return sections;
    }
    // The builder closes the gaps below the end of a tether, so the tethers get endless.
    static void KeepGapsOpen() {
        CharacterDefaultParameters::Instance()->m_grapplexControllerParameters.m_grapplexMinLength = 1000;
    }
    std::vector<SpeedDescriptor::SpeedHolder> m_ladder;

    float SpeedAt(int difficulty) const { return m_ladder.at(difficulty - 1).m_minSpeed; }
    float LowestSpeed(const TemplateSection& section) const {
        return SpeedAt(static_cast<int>(section.DifficultyMin()));
    }
    float HighestSpeed(const TemplateSection& section) const {
        return m_ladder.at(static_cast<std::size_t>(section.DifficultyMax()) - 1).m_MaxSpeed;
    }

    virtual void BeginTrials() { StartRun(); }
    void LayTrials(const std::vector<Trial>& trials) {
        SetInvincible(true);
        BeginTrials();
        m_plain =
            ReadXmlTemplate(R"(<section name="Between"><segment name="A-1"/><segment name="A-2"/></section>)")
                .Get<TemplateSection>();
        TemplateGroups::TemplateSectionList road;
        for (const Trial& trial : trials) road.insert(road.end(), {m_plain, trial.Section});
        TracksManager::Instance()->SetOrderedGameplayForTrack(Track::Type::Main, road, false, true);
        RunUntil([&] { return IsOn(*m_plain); }, 60); // a long section may come first
    }

    // Returns where the runner was hurt, or nothing if it got through the section.
    std::optional<std::string> Play(const Trial& trial, const std::function<void()>& step) {
        SetRunSpeed(trial.Speed);
        while (!IsOn(*trial.Section)) {
            HideTethers();
            SteerTo(trial.EntryLane, step);
        }
        Runner().Invincibility().Reset();
        SetInvincible(false);
        std::optional<std::string> hit;
        while (!IsOn(*m_plain) || Runner().isInAir()) {
            Runner().SetShieldMode(false);
            HideTethers();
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

    static void SetInvincible(bool isInvincible) {
        CharacterDefaultParameters::Instance()->m_characterParameters.m_debugInvincible = isInvincible;
    }

private:
    // A tether would carry the runner over the section.
    static void HideTethers() {
        for (const auto& segment : TracksManager::Instance()->GetTrack(Track::Type::Main)->Segments()) {
            if (PowerUp* tether = segment->FindPowerupInSegment(PowerUp::Type::Grapplex))
                tether->Owner().SetActive(false);
        }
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
    autopilot.SetTakesDetours(false);
    for (const Trial& trial : trials) {
        if (const auto hit = Play(trial, [&] { autopilot.Step(); }))
            ADD_FAILURE() << *hit << ", speed " << trial.Speed << ", from the lane "
                          << EnumName(trial.EntryLane);
    }
}

// Measures how long before the contact the screen first shows each obstacle, enemy and gap.
class FirstSights {
public:
    void Watch(const RoadSight& sight, const Character& runner) {
        const RoadAhead road(runner);
        const auto lane = static_cast<int>(runner.TrackRunner()->GetCurrentLane());
        for (const RoadAhead::Hazard& hazard : road.HazardsAndGaps()) {
            const float distance = hazard.Bounds.Min.z - runner.CurrentPosition().z;
            if (std::abs(distance) > 1 || IsBehindWall(road, hazard, lane)) continue;
            const RoadSight::Sight seen = sight.Find(hazard.From);
            const double arrival = Time::Real() + distance / runner.CurrentActualSpeed();
            const double time = seen.IsKnown() ? arrival - seen.Begin : seen.Duration;
            const auto row = m_shortest.try_emplace(hazard.Describe(), time).first;
            row->second = std::min(row->second, time);
        }
    }
    // In seconds, by the description of the hazard.
    const std::map<std::string, double>& Shortest() const { return m_shortest; }

private:
    // Whether the road between the runner and the hazard is higher or lower, so that he cannot get there.
    static bool IsBehindWall(const RoadAhead& road, const RoadAhead::Hazard& hazard, int lane) {
        const float z = hazard.Bounds.Min.z;
        const float side = (hazard.Bounds.Min.x + hazard.Bounds.Max.x) / 2;
        const int step = side < TrackPiece::LaneOffset(static_cast<TrackPiece::Lane>(lane)) ? -1 : 1;
        for (int other = lane; other >= 0 && other < TrackSegment::LanesPerSegment; other += step) {
            if (std::abs(road.Height(other, z) - road.Height(lane, z)) > 1) return true;
            if (std::abs(TrackPiece::LaneOffset(static_cast<TrackPiece::Lane>(other)) - side) < 1)
                return false;
        }
        return false;
    }

    std::map<std::string, double> m_shortest;
};

// The player knows a hazard or gap only after the screen has shown it, and then needs a moment to react.
TEST_F(Sections, ShowEachRowASecondAheadAndCanBePassedByWhatTheScreenShows) {
    std::vector<Trial> trials;
    for (const Ref<TemplateSection>& section : SectionsToPlay()) {
#ifdef __SANITIZE_ADDRESS__
        trials.push_back({section, HighestSpeed(*section), Lane::Middle});
#else
        for (const Lane lane : {Lane::Left, Lane::Middle, Lane::Right})
            trials.push_back({section, HighestSpeed(*section), lane});
#endif
    }
    LayTrials(trials);
    Autopilot autopilot(*this);
    autopilot.SetTakesDetours(false);
    autopilot.SetTrustsItsEyes(true);
    FirstSights sights;
    for (const Trial& trial : trials) {
        const auto hit = Play(trial, [&] {
            autopilot.Step();
            sights.Watch(*autopilot.Sight(), Runner());
        });
        if (hit)
            ADD_FAILURE() << *hit << ", speed " << trial.Speed << ", from the lane "
                          << EnumName(trial.EntryLane);
    }
    std::ofstream table("build/first_sights.txt");
    for (const auto& [row, seconds] : sights.Shortest()) {
        table << seconds << " s  " << row << "\n";
        EXPECT_GE(seconds, 1 - RoadSight::SecondsBetweenLooks) << row;
    }
}

TEST_F(Sections, HurtARunnerWhoDoesNothing) {
    KeepGapsOpen();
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

// Otherwise a player could sit out the first minute.
TEST_F(Sections, OfTheFirstMinuteHurtARunnerWhoDoesNothingInAnyLane) {
    std::vector<Trial> trials;
    for (const Ref<TemplateSection>& section : SectionsToPlay({TemplateGroups::Group::Main})) {
        // The rails are chosen at random, and some are harmless.
        const auto* spring = section->Owner().GetInSubtree<Spring>(Object::Include::Inactive);
        const bool leadsToRails = spring && spring->TargetLevel() == Track::Type::Rails;
        if (!section->IsForDifficulty(1) || section->IsGroundRails() || leadsToRails) continue;
        for (const Lane lane : {Lane::Left, Lane::Right})
            trials.push_back({section, LowestSpeed(*section), lane});
    }
    LayTrials(trials);
    for (const Trial& trial : trials)
        EXPECT_TRUE(Play(trial, [&] { RunFrame(); }))
            << trial.Section->Name() << " in the lane " << EnumName(trial.EntryLane);
}

// Checks where the rings and objects of the segment ahead of the runner are.
class PlacementCheck {
public:
    explicit PlacementCheck(const Character& runner)
        : m_runner(runner),
          m_road(runner),
          m_segment(*runner.CurrentTrack()->GetNextSegment(runner.CurrentSegment())) {}

    void Run() const {
        SCOPED_TRACE(m_segment.Section()->Name() + ", " + m_segment.Name());
        for (const Ref<TrackObject>& object : m_segment.TrackObjects()) CheckObject(*object);
        for (const Ref<TrackObject>& object : m_segment.Section()->Objects()) {
            const auto* streak = object->Get<LightWeightRingStreak>();
            const float distance = DistanceOf(object->Owner().Position());
            if (streak && distance >= 0 && distance < 30 && object->Source()->Name() != "spring rings")
                CheckRow(streak->Rings(), static_cast<int>(object->m_lane));
        }
    }

private:
    float DistanceOf(const glm::vec3& point) const { return point.z - m_segment.Owner().Position().z; }
    bool IsInObstacle(const glm::vec3& center, float radius) const {
        return std::ranges::any_of(m_road.Hazards(), [&](const RoadAhead::Hazard& hazard) {
            return !hazard.IsEnemy && hazard.Bounds.Overlaps({center - radius, center + radius});
        });
    }
    // Whether this height above the road takes a jump that the road asks for anyway.
    bool IsOverHazard(int lane, const glm::vec3& point) const {
        return m_road.HasGap(lane, point.z, point.z) ||
               IsInObstacle({point.x, m_road.Height(lane, point.z) + 0.3f, point.z}, 0.2f);
    }

    void CheckObject(const TrackObject& object) const {
        const glm::vec3 position = object.Owner().Position();
        const int lane = static_cast<int>(object.m_lane);
        const float height = position.y - m_road.Height(lane, position.z);
        SCOPED_TRACE(object.Name() + " at " + std::to_string(DistanceOf(position)));
        if (object.Get<Hoop>() && height > 1) {
            EXPECT_TRUE(IsOverHazard(lane, position)) << "nothing asks for this jump";
            return;
        }
        EXPECT_NEAR(height, 0, 0.05f) << "is not on the road";
        EXPECT_FALSE(m_road.HasGap(lane, position.z - 1, position.z + 1)) << "is at a gap";
        const Enemy* enemy = object.Get<Enemy>();
        if (enemy && enemy->m_kind == Enemy::Kind::BeeWithAttack) return; // its own fire is a hazard
        EXPECT_FALSE(IsInObstacle(position + glm::vec3(0, 0.8f, 0), 0.7f)) << "is in an obstacle";
    }

    void CheckRow(const std::vector<Ring>& rings, int lane) const {
        constexpr float ringRadius = 0.44f;
        SCOPED_TRACE("the row from " + std::to_string(DistanceOf(rings.front().Position())));
        bool needsJump = false;
        for (const Ring& ring : rings) {
            const glm::vec3& position = ring.Position();
            const float lift = position.y - m_road.Height(lane, position.z) - Settings::Offset();
            EXPECT_GT(lift, -0.05f) << "a ring is below the road";
            EXPECT_FALSE(IsInObstacle(position, ringRadius)) << "a ring is in an obstacle";
            needsJump |= lift > 0.05f || m_road.HasGap(lane, position.z, position.z);
        }
        if (!needsJump) return;
        EXPECT_TRUE(IsOverHazard(lane, rings[rings.size() / 2].Position())) << "nothing asks for this jump";
        EXPECT_GE(JumpWindow(rings, lane), 0.15f) << "one jump must take the row";
    }

    // For how many seconds a jump can start and still take the whole row.
    float JumpWindow(const std::vector<Ring>& rings, int lane) const {
        constexpr float frame = 1.0f / 60;
        const Curve& arc = m_runner.MainTrackMovementController().Parameters().m_jumpingHeight;
        const float speed = m_runner.CurrentBaseSpeed();
        const glm::vec3 first = rings.front().Position();
        float window = 0;
        for (float lead = 0; lead < arc.EndTime(); lead += frame) {
            const auto runnerAt = [&](float time) {
                return glm::vec3(first.x, m_road.Height(lane, first.z) + m_runner.JumpHeight() * arc.At(time),
                                 first.z + speed * (time - lead));
            };
            const auto isTaken = [&](const Ring& ring) {
                Ring copy(Ring::Type::Green, ring.Position(), ring.Up(), first); // green rings award nothing
                for (float time = 0; time < 2 * arc.EndTime(); time += frame) {
                    if (copy.CheckCollection(runnerAt(time), runnerAt(time + frame))) return true;
                }
                return false;
            };
            if (std::ranges::all_of(rings, isTaken)) window += frame;
        }
        return window;
    }

    const Character& m_runner;
    const RoadAhead m_road;
    const TrackSegment& m_segment;
};

TEST_F(Sections, PutRingsAndObjectsOnTheRoadAndOneJumpTakesEachArc) {
    // Fills every place. The pick-ups that the runner meets change nothing that lies a segment ahead.
    PropertyReference(PowerUpManager::Instance(), "m_basePowerUpChancePercent").Set(100.0f);
    PropertyReference(PowerUpManager::Instance(), "m_ringsSmallBundleChancePercent").Set(100.0f);
    KeepGapsOpen();
    std::vector<Trial> trials;
    for (const Ref<TemplateSection>& section : SectionsToPlay())
        trials.push_back({section, LowestSpeed(*section), Lane::Middle});
    LayTrials(trials);
    Autopilot autopilot(*this);
    autopilot.SetTakesDetours(false);
    const TrackSegment* checkedFrom = nullptr;
    for (const Trial& trial : trials) {
        Play(trial, [&] {
            if (std::exchange(checkedFrom, Runner().CurrentSegment()) != Runner().CurrentSegment())
                PlacementCheck(Runner()).Run();
            autopilot.Step();
        });
    }
}

// Rides the sections of the high rails one by one, each from a spring in the middle of a plain road.
class HighRailSections : public Sections {
protected:
    HighRailSections() : Sections(PlainRoad) {}

    void LayRides(const std::vector<Trial>& trials) {
        // The next spring appears only if the previous rails are gone when its segment is laid.
        std::string xml = R"(<section name="Spring"><segment name="Spring-1">
                               <use template="track/rails_spring" m_lane="Middle" Distance="12"/></segment>)";
        for (int i = 0; i < 17; ++i) xml += R"(<segment name="Plain-1"/>)";
        TemplateGroups::TemplateSectionList road;
        for (const Trial& trial : trials) {
            Object& section = ReadXmlTemplate(xml + "</section>");
            PropertyReference(section.GetInSubtree<Spring>(Object::Include::Inactive), "m_sectionToSpawn")
                .Set(trial.Section);
            road.push_back(section.Get<TemplateSection>());
        }
        StartRun();
        TracksManager::Instance()->SetOrderedGameplayForTrack(Track::Type::Main, road, false, true);
    }

    // Returns where the runner was hurt or fell off, or nothing if it rode to the end and landed.
    std::optional<std::string> Ride(const Trial& trial, const std::function<void()>& step) {
        SetRunSpeed(60);
        RunUntil([] { return Movement().IsSpringJumpingToRails(); });
        SetRunSpeed(trial.Speed);
        std::optional<std::string> hit;
        std::string lastPlace;
        int lastSegment = 0;
        while (Runner().CurrentTrack()->TrackType() == Track::Type::Rails || Runner().isInAir()) {
            if (Runner().isOnHighRails()) {
                lastPlace = Whereabouts();
                lastSegment = Runner().CurrentSegment()->SegmentNumber();
            }
            Runner().SetShieldMode(false);
            Score().SetCurrentHeldRings(1);
            step();
            if (!hit && Runner().Invincibility().Invincible()) hit = "hurt on " + Whereabouts();
        }
        if (lastSegment + 1 != std::ssize(trial.Section->TemplateSegments())) return "fell off " + lastPlace;
        return hit;
    }
};

TEST_F(HighRailSections, CanBeRiddenToTheEndWithoutAHitAndHaveTheirRingsOnTheRails) {
    std::vector<Trial> trials;
    for (const Ref<TemplateSection>& section : SectionsToPlay({TemplateGroups::Group::Rails})) {
        for (const float speed : {LowestSpeed(*section), HighestSpeed(*section)})
            trials.push_back({section, speed, Lane::Middle});
    }
    LayRides(trials);
    const TrackSegment* checkedFrom = nullptr;
    for (const Trial& trial : trials) {
        Autopilot autopilot(*this);
        const auto hit = Ride(trial, [&] {
            const TrackSegment* segment = Runner().CurrentSegment();
            if (std::exchange(checkedFrom, segment) != segment &&
                trial.Speed == LowestSpeed(*trial.Section) && Runner().isOnHighRails() &&
                Runner().CurrentTrack()->GetNextSegment(segment))
                PlacementCheck(Runner()).Run();
            autopilot.Step();
        });
        if (hit) ADD_FAILURE() << *hit << ", speed " << trial.Speed;
        // The next spring is in the middle.
        RunUntil([] { return !Runner().TrackRunner()->ChangingLanes(); });
        Runner().TrackRunner()->ForceMoveToLane(Lane::Middle);
    }
}

// Plays the boss's sections, with his real mines.
class BossSections : public Sections {
protected:
    BossSections() {
        SetInvincible(true);
        StartEventRun(MakeEventWith("boss", "vorbek"));
        m_ladder = TrackResourcesManager::Instance()->GetSpeedDescriptor()->m_speeds; // the boss has his own
        RunUntil([] { return BossLoader::CurrentBoss()->VorbekWeaponController()->IsEnabled(); });
        for (const Ref<TemplateSection>& section : SectionsToPlay({TemplateGroups::Group::Boss})) {
            for (const float speed : {LowestSpeed(*section), HighestSpeed(*section)}) {
                for (const Lane lane : {Lane::Left, Lane::Middle, Lane::Right})
                    m_trials.push_back({section, speed, lane});
            }
        }
        LayTrials(m_trials);
    }
    void BeginTrials() override {}

    void PlayAll(bool seeksPrizes) {
        Autopilot autopilot(*this);
        autopilot.SetSeeksPrizes(seeksPrizes);
        const TrackSegment* counted = nullptr;
        for (const Trial& trial : m_trials) {
            const auto hit = Play(trial, [&] {
                autopilot.Step();
                const TrackSegment* segment = Runner().CurrentSegment();
                if (std::exchange(counted, segment) != segment) CountMines(*segment);
            });
            if (hit)
                ADD_FAILURE() << *hit << ", speed " << trial.Speed << ", from the lane "
                              << EnumName(trial.EntryLane);
        }
    }

    std::vector<Trial> m_trials;
    int m_markers = 0;
    int m_firedMines = 0;

private:
    void CountMines(const TrackSegment& segment) {
        for (const Ref<TrackObject>& object : segment.TrackObjects()) {
            if (!object->Get<BossMine>()) continue;
            ++m_markers;
            m_firedMines +=
                std::ranges::any_of(BossLoader::ProjectilesHolder()->Children(), [&](const auto& mine) {
                    const glm::vec3 target =
                        mine->template Get<BossMineController>()->MineDestination.m_location;
                    return glm::distance(target, object->Owner().Position()) < 0.1f;
                });
        }
    }
};

TEST_F(BossSections, CanBePassedWithoutAHitFromEveryLaneAtBothEndsOfTheirSpeedRange) {
    PlayAll(false);
    EXPECT_GT(m_firedMines, 0.95 * m_markers) << "the boss must keep up with the sections";
}

TEST_F(BossSections, LetThePlayerSendMinesBack) {
    PlayAll(true);
    EXPECT_GT(GetStat(Stat::VorbekHit_Run), 0.75 * m_trials.size());
}

// A place yields a power-up in 15 % of the rolls, and two rows of orbs fill the dash. A player misses most
// rows.
TEST_F(Sections, OfferAPowerUpAndADashAtASteadyPaceAtEveryDifficulty) {
    for (int difficulty = 1; difficulty <= 10; ++difficulty) {
        float seconds = 0, places = 0, orbRows = 0;
        for (const Ref<TemplateSection>& section : NormalSections()) {
            if (!section->IsForDifficulty(static_cast<float>(difficulty))) continue;
            const Object& root = section->Owner();
            constexpr auto all = Object::Include::Inactive;
            seconds += 30.0f * root.GetAllInSubtree<TemplateSegment>(all).size() / SpeedAt(difficulty);
            places += std::ranges::count(root.GetAllInSubtree<PowerUp>(all), PowerUp::Type::RandomPowerUp,
                                         &PowerUp::m_powerUpType);
            for (const Sequence* row : root.GetAllInSubtree<Sequence>(all))
                orbRows += row->Type() == Ring::Type::Blue;
        }
        EXPECT_NEAR(seconds / (places * 0.15f), 28, 6) << "at difficulty " << difficulty;
        EXPECT_NEAR(seconds / (orbRows / 2), 15, 4) << "at difficulty " << difficulty;
    }
}

TEST_F(Sections, OfferTenChoicesAtEveryDifficultyAndUseEverySlopeLevelAndObstacle) {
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
