#include "tests/RunTest.h"

#include "content/abilities/DashAttackController.h"
#include "content/abilities/Magnetizer.h"
#include "content/abilities/PendingKills.h"
#include "content/abilities/UmbrikAttack.h"
#include "content/abilities/UmbrikMineSweepController.h"
#include "content/placeables/Enemy.h"
#include "content/scoring/Combo.h"
#include "content/scoring/Dashing.h"
#include "core/events/PQEventDispatch.h"
#include "platform/objects/Scene.h"
#include "platform/objects/Time.h"
#include "platform/text/Format.h"
#include "profile/missions/Mission.h"
#include "profile/missions/MissionManager.h"
#include "tests/AllocationCount.h"
#include "tests/SoundLog.h"
#include "track/supply/TrackResourcesManager.h"
#include "ui/stacks/OverlaySystem.h"

#include <set>

namespace {

using namespace Zephrun;

class RingEventLog : public Component {
    REFLECTED
public:
    void OnScoreAdded(Scoring::ScoreCriteria criteria, float quantity, int32_t) {
        if (criteria == Scoring::ScoreCriteria::RingsCollected) Quantities.push_back(quantity);
    }
    std::vector<float> Quantities;
};
DESCRIBE(RingEventLog, Component)

class RunAbilities : public RunTest {
protected:
    using enum CharacterDefines::Type;
    using Times = std::vector<double>;
    static constexpr double FrameTolerance = 0.035;

    static std::string Crab(std::string_view lane, int distance) {
        return Format("<use template='track/crab' m_lane='{0}' Distance='{1}'/>", lane, distance);
    }
    static std::string Obstacle(std::string_view type, std::string_view lane, int distance) {
        return Format("<obstacle m_type='{0}' m_lane='{1}' Distance='{2}'/>", type, lane, distance);
    }
    // Starts on one segment for each of these contents, followed by an empty road.
    void StartAs(Courier courier, const std::vector<std::string>& contents, int plainSegments = 9) {
        std::string road;
        for (const std::string& content : contents) road += "<segment name='A-1'>" + content + "</segment>";
        for (int i = 0; i < plainSegments; ++i) road += PlainRoad;
        SetRoad(road);
        Start();
        SetRunSpeed(14);
        RunAs(courier);
    }
    void RunAs(Courier courier) {
        SetTeam(None, courier, None);
        StartRun();
    }
    void EndRun() {
        Runner().KillPlayer();
        WaitForResults();
    }

    void Slam() {
        Swipe(Direction::Up);
        RunFor(0.1);
        Swipe(Direction::Down);
        RunUntil([] { return Movement().IsRolling(); }, 1);
    }
    void Roll() {
        Swipe(Direction::Down);
        RunUntil([] { return Movement().IsRolling(); }, 1);
    }
    void Dash() {
        Dashing::Instance()->RequestInstantDash();
        RunUntil(Dashing::IsDashing, 1);
    }

    // Runs for this time, and returns after how many seconds the statistic rose, once for each unit.
    Times TimesOf(Stat stat, double seconds) {
        Times times;
        const double start = Time::Scaled();
        const int64_t before = GetStat(stat);
        while (Time::Scaled() < start + seconds) {
            RunFrame();
            times.resize(GetStat(stat) - before, Time::Scaled() - start);
        }
        return times;
    }
    static void ExpectTimes(const Times& times, const Times& expected) {
        ASSERT_EQ(times.size(), expected.size());
        for (std::size_t i = 0; i < times.size(); ++i)
            EXPECT_NEAR(times[i], expected[i], FrameTolerance) << i;
    }
    // The active components of this class, nearest to the start first.
    template <class T>
    static std::vector<T*> Shown() {
        std::vector<T*> shown = Scenes::FindAll<T>();
        std::erase_if(shown, [](const T* one) { return !one->Owner().IsActiveInHierarchy(); });
        std::ranges::stable_sort(shown, {}, [](const T* one) { return one->Owner().Position().z; });
        return shown;
    }
    static float DistanceTo(const Component& target) {
        return glm::distance(target.Owner().Position(), Runner().CurrentPosition());
    }
    static int64_t Kills() { return GetStat(Stat::EnemiesDestroyed_Run); }
    static int64_t Mines() { return GetStat(Stat::MinesDestroyed_Run); }
};

// Everybody makes the same moves on the same road. Only one runner may profit from each.
TEST_F(RunAbilities, EachRunnerHasOnlyTheirOwnAbility) {
    const std::pair<Courier, std::string_view> cases[] = {
        {Velko, "dash-attack; ring_burst"},
        {Fenlo, "revive; letters"},
        {Brakka, "slam; enemy_struck quake"},
        {Pella, "combo; fan"},
        {Wyndie, "magnet; whirlwind"},
        {Umbrik, "sweep; chain_mine enemy_struck shadow_sweep"},
        {Crocan, "pulse; cog_pulse enemy_struck"},
    };
    StartAs(Velko,
            {Crab("Left", 15) + Obstacle("Mine", "Middle", 28),
             Crab("Left", 2) + "<use template='track/rings' m_lane='Left' Distance='10' Length='5'/>"});
    for (const auto& [courier, expected] : cases) {
        SCOPED_TRACE(EnumName(courier));
        if (courier != Velko) RunAs(courier);
        OverlaySystem::Instance()->HidePage(OverlayPageIdentifier::ingame_mission); // it would open in a lap
        SoundLog sounds;
        std::string seen;
        // The first crab is behind the slam, so that the roll which follows does not reach it.
        RunTo(0);
        const Enemy& behind = *Shown<Enemy>()[0];
        const Enemy& ahead = *Shown<Enemy>()[1];
        behind.Owner().SetLocalPosition({-1.6f, 0, -2});
        Slam();
        RunTo(24);
        if (!behind.Owner().IsActive())
            seen += "slam";
        else if (!ahead.Owner().IsActive())
            seen += "pulse";
        if (Mines() > 0) seen = "sweep";

        const int64_t kills = Kills();
        Dash();
        RunTo(52);
        if (Score().CurrentHeldRings() > 0) seen += Kills() > kills ? "dash-attack" : "magnet";
        Dashing::Instance()->DepleteDashMeter();
        RunUntil([] { return !Dashing::IsDashing(); });

        for (int i = 0; i < 3; ++i) Scoring::AddScore(Scoring::ScoreCriteria::Hoop, 1);
        Scoring::AddScore(Scoring::ScoreCriteria::RingsCollected, 1);
        Runner().TakeSoftHit(false);
        RunFor(0.3);
        const bool isProtected =
            OverlaySystem::Instance()->IsOpen(OverlayPageIdentifier::ingame_combo_protected);
        EXPECT_EQ(Combo::Instance()->ComboCount() > 0, isProtected);
        if (isProtected) seen += "combo";

        Runner().TakeSoftHit(false);
        RunUntil([] { return Movement().IsDeadState(); });
        RunUntil([] { return !Runner().IsAlive() || Movement().CurrentState() == State::Running; });
        if (Runner().IsAlive()) {
            seen += "revive";
            const float revivedAt = Distance();
            RunFor(0.5);
            EXPECT_GT(Distance(), revivedAt + 2);
            Runner().TakeSoftHit(false); // there is no second one
        }
        seen += ";";
        const SoundLog::Names heard = sounds.Take("sounds/abilities/");
        for (const std::string& sound : std::set(heard.begin(), heard.end())) seen += " " + sound;
        EXPECT_EQ(seen, expected);
        WaitForResults();
    }
}

// --- The dash attack and the magnet ---

TEST_F(RunAbilities, TheDashAttackBooksRingsOnlyForWhatItDestroys) {
    StartAs(Velko, {Crab("Left", 15) + Crab("Right", 15) + Obstacle("Block", "Middle", 25)});
    RingEventLog& rings = Runner().Owner().Add<RingEventLog>();
    Score().OnScoreAdded += {&rings, &RingEventLog::OnScoreAdded};
    RunTo(0);
    const Enemy& crab = *Shown<Enemy>()[0];
    Dash();
    RunUntil([] { return Kills() > 0; });
    EXPECT_NEAR(DistanceTo(crab), DashAttackController::Instance()->m_characterSetups[0].m_affectDistance,
                0.7f);
    RunTo(40);
    EXPECT_EQ(rings.Quantities, (std::vector<float>{10, 5}));
    EXPECT_EQ(Score().CurrentHeldRings(), 15);
}

TEST_F(RunAbilities, TheDashAttackIgnoresHiddenEnemies) {
    StartAs(Velko, {Crab("Left", 12)});
    RunTo(0);
    SoundLog sounds;
    Runner().ClearPlaceablesAfterRevive();
    ASSERT_TRUE(Shown<Enemy>().empty());
    Dash();
    RunTo(20);
    EXPECT_EQ(Kills(), 0);
    EXPECT_EQ(Score().CurrentHeldRings(), 0);
    EXPECT_EQ(sounds.Take("sounds/abilities/"), SoundLog::Names());
}

TEST_F(RunAbilities, TheDashMagnetRestsInTunnelsAndAfterARevive) {
    StartAs(Wyndie, {});
    const auto isOnAfter = [](const BusEvent<>& event) {
        PQEventDispatch::GenerateEvent(event);
        return Magnetizer::Instance()->m_characterSetups[0].Active();
    };
    EXPECT_FALSE(isOnAfter(EventNames::ExitTunnel));
    Dash();
    EXPECT_FALSE(isOnAfter(EventNames::EnterTunnel));
    EXPECT_TRUE(isOnAfter(EventNames::ExitTunnel));
    EXPECT_TRUE(isOnAfter(EventNames::OnMagnetEnded));
    EXPECT_FALSE(isOnAfter(EventNames::OnRevive));
}

// --- The combo ---

// Her ability saves the chain from a hit, but not from time.
TEST_F(RunAbilities, PellasComboEndsAfterASecondUnlessACompanionExtendsIt) {
    StartAs(Pella, {});
    for (const float window : {1, 2}) {
        Scoring::AddScore(Scoring::ScoreCriteria::Hoop, 1);
        RunFor(window - 0.1f);
        EXPECT_EQ(Combo::Instance()->ComboCount(), 1) << window;
        RunFor(0.2);
        EXPECT_EQ(Combo::Instance()->ComboCount(), 0) << window;
        EndRun();
        EquipSprite("echo", SpriteType::Durable, 0);
        RunAs(Pella);
    }
}

// The window of a second is shorter than the time in which she recovers.
TEST_F(RunAbilities, PellaCanGoOnWithHerComboAfterSheHasRecoveredFromAHit) {
    StartAs(Pella, {});
    Scoring::AddScore(Scoring::ScoreCriteria::Hoop, 1);
    Score().SetCurrentHeldRings(1);
    Runner().TakeSoftHit(false);
    RunUntil([] { return !Runner().Invincibility().Invincible(); });
    Scoring::AddScore(Scoring::ScoreCriteria::Hoop, 1);
    EXPECT_EQ(Combo::Instance()->ComboCount(), 2);
    RunFor(1.1);
    EXPECT_EQ(Combo::Instance()->ComboCount(), 0);
}

TEST_F(RunAbilities, PellasAbilityClaimsNothingWhenAHitEndsTheRun) {
    StartAs(Pella, {});
    for (const auto revive :
         {PlayerStats::GenericStat::PaidRevive, PlayerStats::GenericStat::FreeVideoRevive})
        PlayerStats::IncreaseStatBy(revive, 100);
    Scoring::AddScore(Scoring::ScoreCriteria::Hoop, 1);
    Runner().TakeSoftHit(false);
    while (Runner().IsAlive()) {
        RunFrame();
        ASSERT_FALSE(OverlaySystem::Instance()->IsOpen(OverlayPageIdentifier::ingame_combo_protected));
    }
}

// --- Delayed kills ---

TEST_F(RunAbilities, ASlamKillsTheNearestEnemiesFirstAndNoneAfterTheRun) {
    StartAs(Brakka, {Crab("Left", 8) + Crab("Right", 20), Crab("Left", 8)});
    RunTo(0);
    const std::vector<Enemy*> crabs = Shown<Enemy>();
    constexpr float waveSpeed = 48;
    const Times expected{DistanceTo(*crabs[0]) / waveSpeed, DistanceTo(*crabs[1]) / waveSpeed};
    PQEventDispatch::GenerateEvent(EventNames::OnGroundSlam);
    PQEventDispatch::GenerateEvent(EventNames::OnGroundSlam); // a slam can land in several steps
    ExpectTimes(TimesOf(Stat::EnemiesDestroyed_Run, 1.2), expected);

    ASSERT_LT(DistanceTo(*crabs[2]), 24);
    PQEventDispatch::GenerateEvent(EventNames::OnGroundSlam);
    Runner().KillPlayer();
    RunFor(0.6);
    EXPECT_TRUE(crabs[2]->Owner().IsActive());
}

TEST_F(RunAbilities, APendingKillSparesAVanishedOrReusedEnemyAndForgetsIt) {
    StartAs(Fenlo, {Crab("Left", 8) + Crab("Left", 16) + Crab("Left", 24)});
    RunTo(0);
    const std::vector<Enemy*> crabs = Shown<Enemy>();
    PendingEnemyKills kills;
    for (Enemy* crab : crabs) kills.Add(*crab, 1);
    crabs[0]->Get<TrackPlaceable>()->Banish();
    crabs[1]->Get<TrackPlaceable>()->Despawn();
    crabs[1]->Owner().SetActive(true); // as its next spawn does
    EXPECT_TRUE(kills.Contains(*crabs[0]));
    EXPECT_FALSE(kills.Contains(*crabs[1]));

    kills.Update(1, PendingEnemyKills::SmashEffect);
    EXPECT_EQ(Kills(), 1);
    EXPECT_FALSE(crabs[2]->Owner().IsActive());
    EXPECT_FALSE(kills.Contains(*crabs[0]));
}

TEST_F(RunAbilities, ThePulseCatchesLateEnemiesSoonerAndIgnoresAContinuedRoll) {
    // The reach is 40. The third crab enters it 0.4 s into the roll, and the fourth after the detection time.
    StartAs(Crocan, {Crab("Left", 1) + Crab("Left", 12), Crab("Left", 16), Crab("Left", 8)});
    RunTo(0);
    const std::vector<Enemy*> crabs = Shown<Enemy>();
    const double early = DistanceTo(*crabs[1]) / 40 * 0.7;
    const double entry = (DistanceTo(*crabs[2]) - 40) / 14;
    PQEventDispatch::GenerateEvent(EventNames::OnEnterRoll);
    ExpectTimes(TimesOf(Stat::EnemiesDestroyed_Run, 1.6), {early, entry + 0.7 * (1 - entry / 1.5)});
    RunFor(0.5);
    EXPECT_TRUE(crabs[0]->Owner().IsActive()) << "it is beside the arc";
    EXPECT_TRUE(crabs[3]->Owner().IsActive());

    Movement().TriggerDashpadding(); // rolls without a pulse
    RunFor(0.1);
    ASSERT_TRUE(Movement().IsRolling());
    PQEventDispatch::GenerateEvent(EventNames::OnEnterRoll);
    RunFor(0.5);
    EXPECT_TRUE(crabs[3]->Owner().IsActive());
}

// --- The mine sweep ---

TEST_F(RunAbilities, TheSweepSetsOffAChainThatSurvivesARebasing) {
    StartAs(Umbrik,
            {Obstacle("Mine", "Middle", 20) + Obstacle("Mine", "Middle", 25) + Obstacle("Low", "Left", 22),
             Obstacle("Mine", "Middle", 7) + Crab("Left", 15) + Obstacle("Mine", "Left", 25)});
    const auto rebase = [] {
        const glm::mat4 shift = glm::translate(glm::mat4(1), {0, 0, -500});
        for (const Ref<TrackSegment>& segment : Runner().CurrentTrack()->Segments()) {
            LightweightTransform(shift * segment->Owner().ToWorld()).ApplyTo(segment->Owner());
            segment->GenerateEndPoints();
        }
        PQEventDispatch::GenerateEvent(EventNames::ResetToOrigin, shift);
    };
    RunTo(-5);
    Roll();
    RunFor(0.1);
    rebase();
    RunUntil([] { return Mines() == 1; }, 0.5);
    EXPECT_TRUE(Shown<UmbrikAttack>().empty());
    rebase();
    // The wave covers 40 units a second.
    ExpectTimes(TimesOf(Stat::MinesDestroyed_Run, 1), {5 / 40.0, 17 / 40.0, 35 / 40.0});
    EXPECT_EQ(Kills(), 1);
    EXPECT_EQ(Shown<TrackObstacle>().front()->m_type, TrackObstacle::Type::Low);
}

TEST_F(RunAbilities, TheSweepEndsAccordingToWhatItMeets) {
    const std::pair<std::string, std::string_view> cases[] = {
        {Crab("Middle", 15) + Crab("Middle", 18), "1 killed"},
        {Obstacle("Block", "Middle", 15) + Crab("Middle", 18), "explosion 0 killed"},
        {Obstacle("Medium", "Middle", 10) + Crab("Left", 12) +
             "<use template='track/hoop' m_lane='Middle' Distance='15'/>",
         "fade 0 killed"},
        {"<use template='track/splitter' m_lane='Middle' Distance='15'/>", "explosion 0 killed"},
    };
    std::vector<std::string> contents;
    for (const auto& [content, ending] : cases) contents.insert(contents.end(), {content, ""});
    StartAs(Umbrik, contents);
    float start = 0;
    for (const auto& [content, expected] : cases) {
        RunTo(start - 8);
        const int64_t kills = Kills();
        Roll();
        const Object& attack = Shown<UmbrikAttack>().at(0)->Owner();
        RunUntil([&] { return !attack.IsActive() || !attack.FindDescendant("flying")->IsActive(); }, 1.5);
        std::string ending;
        for (const char* part : {"explosion", "fade"}) {
            if (attack.FindDescendant(part)->IsActiveInHierarchy()) ending += part + std::string(" ");
        }
        RunUntil([&] { return !attack.IsActive(); }, 0.5);
        EXPECT_EQ(ending + Format("{0} killed", Kills() - kills), expected);
        Runner().CurrentTrack()->BanishPlaceablesAround(*Runner().CurrentSegment(),
                                                        Runner().CurrentPosition(), 30, true, true);
        start += 60;
    }
}

TEST_F(RunAbilities, TheSweepBurstsAtTheFootOfAWall) {
    SetRoad(R"(<segment name="A-1"/><segment name="Wall-1" Lanes="Straight, Straight 2, Straight">
                 <obstacle m_type="HeightGapBlocker" m_lane="Middle" Distance="0"/></segment>)");
    Start();
    SetRunSpeed(17);
    RunAs(Umbrik);
    RunTo(15);
    // A wall lifts only a projectile whose last step ends behind the wall's front. So several are fired, and
    // at this speed each takes its steps at other distances.
    for (int shot = 0; shot < 7; ++shot, RunFrame()) UmbrikMineSweepController::Instance()->SpawnAttack();
    const std::vector<UmbrikAttack*> attacks = Shown<UmbrikAttack>();
    ASSERT_EQ(attacks.size(), 7u);
    const auto hasBurst = [](const UmbrikAttack* attack) {
        return attack->Owner().FindDescendant("explosion")->IsActiveInHierarchy();
    };
    RunUntil([&] { return std::ranges::all_of(attacks, hasBurst); }, 1);
    for (const UmbrikAttack* attack : attacks) EXPECT_NEAR(attack->Owner().Position().y, 0, 0.1f);
}

TEST_F(RunAbilities, TheSweepBurstsBelowADropThatItHasJustPassed) {
    SetRoad(R"(<segment name="Up-1" Lanes="Up, Up, Up"/>
               <segment name="High-1" Lanes="Straight 2, Straight 2, Straight 2"/>
               <segment name="A-1"><obstacle m_type="Block" m_lane="Middle" Distance="0.7"/></segment>)");
    Start();
    SetRunSpeed(14);
    RunAs(Umbrik);
    RunTo(50);
    Roll();
    const Object& attack = Shown<UmbrikAttack>().at(0)->Owner();
    RunUntil([&] { return attack.FindDescendant("explosion")->IsActiveInHierarchy(); }, 1.5);
    EXPECT_NEAR(attack.Position().y, 0, 0.1f);
}

TEST_F(RunAbilities, TheSweepTakesTheTargetLaneLateInALaneChange) {
    StartAs(Umbrik, {});
    const auto sweptLaneAt = [&](float progress) {
        RunUntil(
            [&] {
                return Runner().TrackRunner()->ChangingLanes() &&
                       Runner().TrackRunner()->ChangingLaneProgress() >= progress;
            },
            1);
        UmbrikMineSweepController::Instance()->SpawnAttack();
        RunFor(0.3);
        const float x = Shown<UmbrikAttack>().at(0)->Owner().Position().x;
        RunFor(1);
        return std::round(x / TrackPiece::Width);
    };
    Swipe(Direction::Left);
    EXPECT_EQ(sweptLaneAt(0.5f), -1);
    Swipe(Direction::Right);
    EXPECT_EQ(sweptLaneAt(0), -1);
}

TEST_F(RunAbilities, AProjectileOutlivesItsFirstSegmentButNotAZoneOrARun) {
    StartAs(Umbrik, {});
    SetRunSpeed(34);
    RunTo(28);
    UmbrikMineSweepController::Instance()->SpawnAttack();
    const Object& attack = Shown<UmbrikAttack>().at(0)->Owner();
    RunFor(1.8);
    EXPECT_EQ(TrackResourcesManager::ObjectPools()->GetState(&attack), vxPrefabPool::SpawnState::Despawned);

    Roll();
    Swipe(Direction::Down);
    RunUntil([] { return Shown<UmbrikAttack>().size() == 2; }, 0.3);         // a continued roll fires too
    UmbrikMineSweepController::Instance()->Owner().Send("Event_ChangeZone"); // a real one needs a tunnel
    EXPECT_TRUE(Shown<UmbrikAttack>().empty());

    UmbrikMineSweepController::Instance()->SpawnAttack();
    Runner().KillPlayer();
    EXPECT_TRUE(Shown<UmbrikAttack>().empty());
}

// --- Speed ---

TEST_F(RunAbilities, AttacksAllocateNothingOnceTheyAreWarm) {
    StartAs(Velko,
            {Obstacle("Mine", "Middle", 20) + Obstacle("Mine", "Left", 25) + Crab("Right", 22) +
             Crab("Left", 12)},
            0);
    // Completing it would allocate.
    MissionManager::Instance()->GetCurrentMission(true)->m_NumericalTarget =
        std::numeric_limits<int32_t>::max();
    for (const Courier courier : {Velko, Brakka, Umbrik, Crocan}) {
        if (courier != Velko) RunAs(courier);
        OverlaySystem::Instance()->HidePage(OverlayPageIdentifier::ingame_mission); // it would open in a lap
        for (int lap = 0; lap < 3; ++lap) {
            RunTo(static_cast<float>(lap) * 30);
            const int64_t kills = Kills();
            Dashing::Instance()->RequestInstantDash();
            const AllocationCount count;
            PQEventDispatch::GenerateEvent(EventNames::OnGroundSlam);
            PQEventDispatch::GenerateEvent(EventNames::OnEnterRoll);
            for (int frame = 0; frame < 60; ++frame) RunFrame();
            const int allocations = count.SinceStart();
            EXPECT_TRUE(lap == 0 || allocations == 0) << EnumName(courier) << ": " << allocations;
            EXPECT_GT(Kills(), kills);
        }
        EndRun();
    }
}

} // namespace
