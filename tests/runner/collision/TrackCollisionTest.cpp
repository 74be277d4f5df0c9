/*
 * Runs the runner into hazards and pick-ups and compares what happened, put into words, with a
 * table. Play lays one road segment for each case and goes through them in a single run: Meet
 * prepares the runner, makes its move a set time ahead of the hazard, runs past it, and reads the
 * outcome from the score, stats, modes and what is left of the segment. RunThrough does the
 * simpler job for one object put in the way. Since the cases share a run, Prepare resets what the
 * approaches change, and Meet brings a dead runner back.
 */
#include "content/placeables/Enemy.h"
#include "content/scoring/Combo.h"
#include "content/scoring/Dashing.h"
#include "platform/objects/Time.h"
#include "platform/text/Format.h"
#include "tests/RunTest.h"
#include "tests/track/AuthoredObject.h"
#include "track/segments/ObstacleCollision.h"
#include "track/supply/TrackResourcesManager.h"

namespace {

using namespace Zephrun;

class Contacts : public RunTest {
protected:
    // What the runner does, or has, when it meets a hazard. Except for `NoRings` it holds rings.
    enum class Approach {
        Run,
        NoRings,
        Jump,
        LateJump,
        Roll,
        LateRoll,
        Dodge,
        EarlyDodge,
        Shield,
        Dash,
        Invincible
    };
    // Outcome lists its words in the order in which Meet appends them, with single spaces between:
    // "lost-shield destroyed" can match, "destroyed lost-shield" never can. "nothing" stands for
    // no word at all.
    struct Case {
        std::string Hazard;
        Approach How;
        std::string Outcome;
    };
    // Must equal the Distance written into Obstacle and TrackThing, because Meet measures the gap
    // to the hazard with it.
    static constexpr float HazardDistance = 20;

    static std::string Obstacle(std::string_view type) {
        return Format("<obstacle m_type='{0}' m_lane='Middle' Distance='20'/>", type);
    }
    static std::string TrackThing(std::string_view name) {
        return Format("<use template='track/{0}' m_lane='Middle' Distance='20'/>", name);
    }

    // Lays one segment for each case, and plays them all in one run.
    void Play(const std::vector<Case>& cases, float speed, float stepsPerSecond = 60) {
        std::string road;
        for (const Case& each : cases) road += "<segment name='Case-1'>" + each.Hazard + "</segment>";
        StartOn(road, speed);
        Time::SetStepLength(1.0f / stepsPerSecond);
        // Enters the first segment, so that CurrentSegment belongs to the first case.
        RunTo(0.5f);
        for (const Case& each : cases) {
            const Ref<TrackSegment> segment = Runner().CurrentSegment();
            EXPECT_EQ(Meet(*segment, each.How), each.Outcome)
                << each.Hazard << ", approach " << static_cast<int>(each.How);
            // A dodge leaves the runner in the left lane, but the next case expects it in the
            // middle.
            Runner().TrackRunner()->ForceMoveToLane(TrackPiece::Lane::Middle);
            RunUntil([&] { return Runner().CurrentSegment() != segment.Get(); });
        }
    }

    // Returns what happened, as words.
    std::string Meet(const TrackSegment& segment, Approach how) {
        // The gap is positive ahead of the hazard and negative beyond it. Death also ends the
        // wait, because a dead runner might never close the gap.
        const auto runUntilAhead = [&](float gap) {
            RunUntil([&] {
                return segment.Owner().Position().z + HazardDistance - Runner().CurrentPosition().z <= gap ||
                       Movement().IsDeadState();
            });
        };
        // Has to come before the counters are read, because it sets the rings that the outcome is
        // compared with.
        Prepare(how);
        const int64_t nearMisses = GetStat(Stat::NearMiss_Run);
        const int64_t jumped = GetStat(Stat::JumpedObstacle_Run) + GetStat(Stat::JumpedEnemy_Run);
        const int32_t rings = Score().CurrentHeldRings();
        // Turns the lead time into a distance. At speed 16 a jump 0.36 s ahead starts at a gap of
        // 5.76, about 14.2 into the segment.
        runUntilAhead(SecondsAhead(how) * Runner().CurrentBaseSpeed());
        if (how == Approach::Jump || how == Approach::LateJump) Movement().JumpIfPossible();
        if (how == Approach::Roll || how == Approach::LateRoll) Movement().RollIfPossible();
        if (how == Approach::Dodge || how == Approach::EarlyDodge)
            Runner().TrackRunner()->SwitchLanes(TrackRunner::Direction::Left, false);
        // Runs 8 past the hazard, so that the counts made on leaving it are in.
        runUntilAhead(-8);

        std::string outcome;
        if (Movement().IsDeadState()) outcome += "died ";
        if (Score().CurrentHeldRings() < rings) outcome += "lost-rings ";
        if (how == Approach::Shield && !Runner().IsInShieldMode()) outcome += "lost-shield ";
        // Each segment holds one hazard, so finding neither an obstacle nor an enemy in it means
        // that this one is gone.
        if (!segment.Owner().GetInSubtree<ObstacleCollision>() && !segment.Owner().GetInSubtree<Enemy>())
            outcome += "destroyed ";
        // Adds one word for each count, so a hazard that is counted twice gives "near-miss
        // near-miss" and fails.
        for (int64_t i = nearMisses; i < GetStat(Stat::NearMiss_Run); ++i) outcome += "near-miss ";
        for (int64_t i = jumped; i < GetStat(Stat::JumpedObstacle_Run) + GetStat(Stat::JumpedEnemy_Run); ++i)
            outcome += "jumped ";
        if (Movement().IsDeadState()) {
            // Comes last, since the outcome above still reads the dead state. The runner goes on
            // from where it died, at the hazard, and needs the protection to get past it; the next
            // Prepare takes the protection away again.
            LeaveDeath(); // to go on with the next case
            Runner().Invincibility().SetInvincible(true);
        }
        return outcome.empty() ? "nothing" : outcome.substr(0, outcome.size() - 1);
    }

    // A revive would also clear the road ahead.
    static void LeaveDeath() {
        // The place is saved before the reset and put back after it, so the runner continues at
        // the same point of the road.
        const glm::vec3 place = Runner().CurrentPosition();
        Movement().Reset(TrackResourcesManager::Instance()->GetSpeedDescriptor());
        Runner().CharacterRigidBody()->SetPosition(place);
        Movement().RejoinTrack(place, TrackPiece::Lane::Middle);
    }

    // How long before the hazard's centre the runner makes its move.
    static float SecondsAhead(Approach how) {
        // At speed 16 these leads are gaps of 2.16 for a late move, 4.64 for a dodge, 14.4 for an
        // early dodge and 5.76 for the rest. At speed 26 the early dodge would need 23.4, more
        // than the 20 to the hazard, so it starts as soon as the segment begins.
        if (how == Approach::LateJump || how == Approach::LateRoll) return 0.135f;
        if (how == Approach::Dodge) return 0.29f;
        return how == Approach::EarlyDodge ? 0.9f : 0.36f;
    }

    static void Prepare(Approach how) {
        Score().SetCurrentHeldRings(how == Approach::NoRings ? 0 : 5);
        // Ends the protection that Meet leaves after a death; with it, the next case could not be
        // hurt.
        Runner().Invincibility().SetInvincible(false);
        Runner().Invincibility().SetInvincible(how == Approach::Invincible);
        Runner().SetShieldMode(how == Approach::Shield);
        Dashing::Instance()->ResetState();
        if (how == Approach::Dash) Dashing::Instance()->RequestInstantDash();
    }

    // Puts one of the track's objects into the runner's way, and runs past it.
    Object& RunThrough(std::string_view name, std::string_view attributes = "") {
        const float z = Runner().CurrentPosition().z + 4;
        Object& object = InstantiateXml(Format("<use template='objects/{0}' {1}/>", name, attributes));
        // The object stands in the middle of the road, 4 ahead of the runner, and the run goes on
        // until 3 past it. The returned reference is still used afterwards, so a collected object
        // has to be deactivated, not destroyed.
        object.SetPosition({0, 0, z});
        RunUntil([&] { return Runner().CurrentPosition().z > z + 3; });
        return object;
    }
};

TEST_F(Contacts, ObstaclesDoWhatTheirLookPromises) {
    using enum Approach;
    // Timing decides some of these. A jump 5.76 ahead clears the block, while one 2.16 ahead clips
    // it and costs rings but still counts as jumped. A roll passes beneath Medium and High but
    // saves nobody from Low or Block.
    Play({{Obstacle("Low"), Run, "lost-rings"},
          {Obstacle("Low"), NoRings, "died"},
          {Obstacle("Low"), Roll, "lost-rings"},
          {Obstacle("Low"), Jump, "jumped"},
          {Obstacle("Trap"), Run, "lost-rings"},
          {Obstacle("Trap"), Jump, "jumped"},
          {Obstacle("Mine"), Run, "lost-rings destroyed"},
          {Obstacle("Mine"), Jump, "jumped"},
          {Obstacle("Block"), Run, "died"},
          {Obstacle("Block"), Roll, "died"},
          {Obstacle("Block"), Jump, "jumped"},
          {Obstacle("Block"), LateJump, "lost-rings jumped"},
          {Obstacle("Block"), Dodge, "near-miss"},
          {Obstacle("Block"), EarlyDodge, "nothing"},
          {Obstacle("Medium"), Run, "died"},
          {Obstacle("Medium"), Roll, "nothing"},
          {Obstacle("High"), Run, "died"},
          {Obstacle("High"), Jump, "died"},
          {Obstacle("High"), Roll, "nothing"}},
         16);
}

TEST_F(Contacts, EnemiesHurtARunnerThatDoesNotAttack) {
    using enum Approach;
    // The two bees need opposite answers: a roll destroys the plain one but costs rings against
    // the attacking one, which a jump destroys.
    Play({{TrackThing("crab"), Run, "lost-rings"},
          {TrackThing("crab"), NoRings, "died"},
          {TrackThing("crab"), Roll, "destroyed"},
          {TrackThing("crab"), Jump, "jumped"},
          {TrackThing("bee"), Roll, "destroyed"},
          {TrackThing("bee"), Dodge, "near-miss"},
          {TrackThing("bee_with_attack"), Roll, "lost-rings"},
          {TrackThing("bee_with_attack"), Jump, "destroyed"}},
         16);
}

// At this speed a dash covers more than a hurdle's depth and the runner's width in one step.
TEST_F(Contacts, ShieldDashAndInvincibilityProtectAndNothingIsMissedAtSpeed) {
    using enum Approach;
    // At 30 steps a second the base speed of 28 already makes steps of 0.93, and the dash is
    // faster. The shield is spent on the attacking bee without destroying it, unlike the other
    // hazards here.
    Play({{Obstacle("Low"), Shield, "lost-shield destroyed"},
          {Obstacle("Block"), Shield, "lost-shield destroyed"},
          {TrackThing("crab"), Shield, "lost-shield destroyed"},
          {TrackThing("bee_with_attack"), Shield, "lost-shield"},
          {Obstacle("Block"), Invincible, "nothing"},
          {TrackThing("crab"), Invincible, "nothing"},
          {Obstacle("Low"), Dash, "destroyed"},
          {Obstacle("High"), Dash, "destroyed"},
          {Obstacle("Mine"), Dash, "destroyed"},
          {TrackThing("bee"), Dash, "destroyed"}},
         28, 30);
    // Five obstacles are destroyed, two by the shield and three by the dash, at 50 each. The crab
    // and the bee are enemies and do not count here.
    EXPECT_EQ(Score().GetTotalScoreFromCriteria(Scoring::ScoreCriteria::ObstacleDestroyed), 5 * 50);
}

TEST_F(Contacts, ALateDodgeIsANearMissAlsoAtFullSpeed) {
    using enum Approach;
    // The lead times are in seconds, so a dodge at this speed starts 7.54 ahead and must still
    // count as near. Passing a block that stands in the next lane, without any move, is no near
    // miss.
    Play({{Obstacle("Block"), EarlyDodge, "nothing"},
          {Obstacle("Block"), Dodge, "near-miss"},
          {Obstacle("High"), LateRoll, "near-miss"},
          {Obstacle("High"), Roll, "nothing"},
          {"<obstacle m_type='Block' m_lane='Left' Distance='20'/>", Run, "nothing"},
          {Obstacle("Low"), LateJump, "jumped"}},
         26);
}

// In some of these the runner passes the whole obstacle within the step in which it crashes.
TEST_F(Contacts, ACrashAtSpeedIsNoNearMiss) {
    // A step covers 41 / 30, about 1.37. The outcome must be "died" alone: "died near-miss" would
    // mean that leaving the obstacle was counted as well.
    Play(std::vector<Case>(4, {Obstacle("High"), Approach::Run, "died"}), 41, 30);
}

TEST_F(Contacts, PickUpsStartTheirModeOrGiveTheirRings) {
    StartOn(PlainRoad);
    const auto collect = [&](std::string_view type) {
        EXPECT_FALSE(RunThrough("power_up", Format("m_powerUpType='{0}'", type)).IsActive()) << type;
    };
    // These three are taken off the road but start no mode, and the count of 0 below shows that
    // they are not recorded as power-ups either.
    for (const std::string_view type : {"SmashMode", "OrbMagnet", "RandomPowerUp"}) collect(type);
    EXPECT_FALSE(Runner().IsInSmashMode() || Runner().IsInMagnetMode());
    for (const std::string_view type : {"RingsSmall", "RingsLarge", "KorrinRing"}) collect(type);
    EXPECT_EQ(Score().CurrentHeldRings(), 30);
    EXPECT_EQ(GetStat(Stat::KRRCollected_Run), 1);
    EXPECT_EQ(GetStat(Stat::CollectedPowerup_Run), 0);

    for (const std::string_view type : {"Magnet", "Shield", "ScoreDoubler"}) collect(type);
    EXPECT_TRUE(Runner().IsInMagnetMode() && Runner().IsInShieldMode() && Runner().IsInScoreDoublerMode());
    EXPECT_EQ(GetStat(Stat::CollectedPowerup_Run), 3);
}

// The section repeats, so later hoops are reused ones.
TEST_F(Contacts, AHoopCountsOnceIfARollStartsInsideIt) {
    StartOn("<segment name='A-1'>" + TrackThing("hoop") + "</segment>", 20);
    for (int hoop = 1; hoop <= 12; ++hoop) {
        RunUntil([&] { return GetStat(Stat::EnteredHoop_Run) >= hoop; }, 5);
        // The roll changes the body collider while the runner is still at the hoop, which makes a
        // new contact. The exact count afterwards fails if that contact scores again.
        Movement().RollIfPossible();
        RunFor(0.3);
        ASSERT_EQ(GetStat(Stat::EnteredHoop_Run), hoop);
    }
}

TEST_F(Contacts, HoopsPadsSpringsAndSplittersActOnce) {
    StartOn(PlainRoad);
    RunThrough("hoop");
    EXPECT_EQ(GetStat(Stat::EnteredHoop_Run), 1);

    // The pad makes the runner roll, and the spring ends the roll. Each change of the body collider is a new
    // contact with the object.
    RunThrough("dash_pad");
    EXPECT_EQ(Movement().CurrentState(), State::DashPadding);
    EXPECT_EQ(GetStat(Stat::UsedDashpad_Run), 1);
    RunThrough("spring", "m_type='Arcing'");
    EXPECT_EQ(Movement().CurrentState(), State::SpringJump);
    EXPECT_EQ(GetStat(Stat::UsedSpring_Run), 1);
    // One each for the hoop, the pad and the spring; a repeated contact would raise it.
    EXPECT_EQ(Combo::Instance()->ComboCount(), 3);

    // The jump from the spring has to be over, so that the runner meets the splitter on the
    // ground.
    RunUntil([] { return Movement().CurrentState() == State::Running; });
    RunThrough("splitter");
    RunFor(0.3);
    EXPECT_EQ(Runner().CurrentLane(), TrackPiece::Lane::Left);
}

} // namespace
