/*
 * Spawns power-ups and premium rings in a running game and checks which appear, how many a run,
 * session or day may give, and when they are paid. Chance is removed by queuing the next random
 * value before the call that draws it. The tests then report spawns, pickups, deaths or the end of
 * a run directly and read the outcome from the next offer, the statistics or the player's balance.
 * Manager, player and statistics are shared singletons, so a test that has to get past the cap of
 * one run resets the per-run statistics itself.
 */
#include "tests/RunTest.h"

#include "content/placeables/PowerUpManager.h"
#include "core/events/PQEventDispatch.h"
#include "platform/objects/Random.h"
#include "profile/PlayerStateWriter.h"
#include "tests/track/AuthoredObject.h"
#include "track/supply/TrackResourcesManager.h"
#include "ui/binding/PropertyReference.h"

namespace {

using namespace Zephrun;
using enum PowerUp::Type;

class PowerUpRules : public RunTest {
protected:
    PowerUpRules() { StartOn(PlainRoad); }

    static PowerUpManager& Manager() { return *PowerUpManager::Instance(); }
    // The roll is in percent and is queued as a fraction, so 4.9 becomes 0.049. The result is null
    // when the roll places nothing.
    static PowerUp* Spawn(const std::string& attributes, float rollPercent) {
        const Object& source = ReadXmlTemplate("<object><PowerUp " + attributes + "/></object>");
        Random::Queue({rollPercent / 100});
        return PowerUp::Spawn(*source.Get<PowerUp>(), *TrackResourcesManager::ObjectPools(),
                              Object::Make("road"), true);
    }
    // A queued 0 is the lowest roll and lies in the premium ring's range, so a refusal comes from
    // a cap and not from chance.
    static bool OffersPremiumRing() {
        Random::Queue({0});
        return Manager().PickKRROrBundles() == KorrinRing;
    }
    static void Collect(int count) {
        for (int i = 0; i < count; ++i) PowerUpManager::KRRCollected();
    }
    static void RaiseDeath() { Runner().GenerateOnPlayerDeathEvent(); }
    static void EndRun(const std::string& reason) {
        PlayerStateWriter writer("End of Run");
        PQEventDispatch::GenerateEvent(EventNames::EndRunning, writer, reason);
    }
    static int Owned() { return PlayerState::Instance()->KorrinRings(); }
};

// A random placement divides the roll into bands: below 5 wing, below 10 magnet, then shield and
// doubler up to 20, then nothing. Leaving out the magnet moves the later bands down, so 6 gives a
// shield and 15.1 nothing. A fixed type still needs a roll in its own band: a shield appears at 12
// but not at 1, and small rings at 16 but not at 14.
TEST_F(PowerUpRules, TheRollChoosesTheTypeAndItsModel) {
    const struct {
        const char* Placement;
        float Roll;
        std::string Model; // empty: nothing is placed
    } cases[] = {
        {"m_powerUpType='RandomPowerUp'", 4.9f, "wing"},
        {"m_powerUpType='RandomPowerUp'", 9.9f, "magnet"},
        {"m_powerUpType='RandomPowerUp'", 10.1f, "shield"},
        {"m_powerUpType='RandomPowerUp'", 19.9f, "doubler"},
        {"m_powerUpType='RandomPowerUp'", 20.1f, ""},
        {"m_powerUpType='RandomPowerUp' m_randomIncludesMagnet='false'", 6, "shield"},
        {"m_powerUpType='RandomPowerUp' m_randomIncludesMagnet='false'", 15.1f, ""},
        {"m_powerUpType='Shield' m_randomIncludesShield='false'", 12, "shield"},
        {"m_powerUpType='Shield'", 1, ""},
        {"m_powerUpType='Shield' m_alwaysSpawnSuringFTUEIfNotRandom='true'", 50, ""},
        {"m_powerUpType='Grapplex'", 1, "wing"},
        {"m_powerUpType='SmashMode'", 1, ""},
        {"m_powerUpType='RingsSmall'", 16, "rings_small"},
        {"m_powerUpType='RingsSmall'", 14, ""},
        {"m_powerUpType='RandomKRRorRingBundles'", 4.9f, "korrin_ring"},
        {"m_powerUpType='RandomKRRorRingBundles'", 14.9f, "rings_large"},
        {"m_powerUpType='RandomKRRorRingBundles'", 29.9f, "rings_small"},
        {"m_powerUpType='RandomKRRorRingBundles'", 30.1f, ""},
    };
    for (const auto& [placement, roll, model] : cases) {
        std::string shown;
        if (PowerUp* powerUp = Spawn(placement, roll)) {
            // Joins the names of all active emblems, so a model that shows two at once fails the
            // comparison as well.
            for (const auto& emblem : powerUp->Owner().FindDescendant("emblem")->Children()) {
                if (emblem->IsActive()) shown += emblem->Name();
            }
            EXPECT_FALSE(shown.empty());
            // A premium ring left on the track would count towards the run's cap in the cases
            // after it.
            powerUp->Get<TrackObject>()->Despawn();
        }
        EXPECT_EQ(shown, model) << placement << " at " << roll;
    }
}

// A run allows two. With two on the track the offer stops, and despawning one that was not
// collected frees its place and counts it as missed.
TEST_F(PowerUpRules, PremiumRingsOnTheTrackAndCollectedOnesCountTowardsTheRunsCap) {
    PowerUp& first = *Spawn("m_powerUpType='KorrinRing'", 0);
    PowerUp& second = *Spawn("m_powerUpType='KorrinRing'", 0);
    EXPECT_FALSE(OffersPremiumRing());
    second.Get<TrackObject>()->Despawn();
    EXPECT_TRUE(OffersPremiumRing());
    EXPECT_EQ(GetStat(Stat::KRRMissedAprox_Run), 1);

    // Until its segment is gone, a collected ring counts twice.
    Collect(1);
    // Marks the object itself as taken, which is why its despawn below leaves the missed count at
    // 1.
    first.Collect();
    EXPECT_FALSE(OffersPremiumRing());
    first.Get<TrackObject>()->Despawn();
    EXPECT_TRUE(OffersPremiumRing());
    EXPECT_EQ(GetStat(Stat::KRRMissedAprox_Run), 1);
}

// The despawn arrives after the reset. If it took the new run's count to -1, two collected rings
// would look like one and a third would be offered.
TEST_F(PowerUpRules, RingsLeftFromThePreviousRunDoNotRaiseTheCap) {
    PowerUpManager::KRRSpawned();
    PQEventDispatch::GenerateEvent(EventNames::ResetRunning);
    PowerUpManager::KRRDespawned();
    Collect(2);
    EXPECT_FALSE(OffersPremiumRing());
}

// Each run takes its two rings, so the daily maximum must be even for the runs to add up to it.
TEST_F(PowerUpRules, OneSessionGivesAllPremiumRingsOfTheDayAndARestartNoMore) {
    for (int run = 0; run < Manager().m_krrMaxPerDay / 2; ++run) {
        SCOPED_TRACE(run);
        EXPECT_TRUE(OffersPremiumRing());
        Collect(2);
        EXPECT_FALSE(OffersPremiumRing());
        EndRun("Cancelled");
        // Without this the next refusal could come from the run's cap instead of the day's.
        PlayerStats::Instance()->ResetStatsPerRun();
    }
    EXPECT_FALSE(OffersPremiumRing());
    Restart();
    EXPECT_EQ(Manager().KRRCollectedToday(), Manager().m_krrMaxPerDay);
    EXPECT_FALSE(OffersPremiumRing());
}

// No restart happens in between: by the seventh day six daily maxima have been collected in one
// session, and a ring is still offered.
TEST_F(PowerUpRules, AGameThatStaysOpenGivesThePremiumRingsOfEachDay) {
    for (int day = 0; day < 7; ++day) {
        SCOPED_TRACE(day);
        EXPECT_TRUE(OffersPremiumRing());
        Collect(Manager().m_krrMaxPerDay);
        PlayerStats::Instance()->ResetStatsPerRun();
        EXPECT_FALSE(OffersPremiumRing());
        Time::SetUptime(Time::Uptime() + std::chrono::hours(24)); // without a frame that could notice a sleep
    }
}

// Four collected rings leave one of the five, and the next one uses it up. The per-run reset is
// needed because four already exceed the cap of a run.
TEST_F(PowerUpRules, ASessionCanHaveACapOfItsOwn) {
    PropertyReference(&Manager(), "m_krrMaxPerSession").Set(5);
    for (const auto& [collected, isOffered] : {std::pair(4, true), {1, false}}) {
        Collect(collected);
        PlayerStats::Instance()->ResetStatsPerRun();
        EXPECT_EQ(OffersPremiumRing(), isOffered);
    }
}

TEST_F(PowerUpRules, ADayIs24HoursOfTrustedTime) {
    constexpr int64_t start = 1'900'000'000'000, hour = 3'600'000;
    const auto todayAt = [](int64_t time, bool isTrusted) {
        PQTime::UpdateTimeFromTrustedSource(time, isTrusted);
        // Called for its effect on the day's count; the picked type is not used.
        Manager().PickKRROrBundles();
        return Manager().KRRCollectedToday();
    };
    Collect(1);
    EXPECT_EQ(todayAt(start, false), 1);
    EXPECT_EQ(todayAt(start, true), 0);
    Collect(1);
    EXPECT_EQ(todayAt(start + 23 * hour, true), 1);
    EXPECT_EQ(todayAt(start + 24 * hour, true), 0);
    Collect(1);
    // The day that began at 24 hours moves back with the clock and keeps its count of 1. It now
    // begins at the start time, so the same 24-hour mark opens a new day once more.
    EXPECT_EQ(todayAt(start, true), 1) << "the server's clock was set back";
    EXPECT_EQ(todayAt(start + 24 * hour, true), 0);
}

// The second death finds four rings in the statistics, three of them already paid, and must add
// one rather than four.
TEST_F(PowerUpRules, EachPremiumRingIsPaidOnce) {
    const int before = Owned();
    Collect(3);
    RaiseDeath();
    EXPECT_EQ(Owned(), before + 3);
    // A bonus revive does not clear the statistics.
    Collect(1);
    RaiseDeath();
    EXPECT_EQ(Owned(), before + 4);
    Collect(1);
    EndRun("Cancelled");
    EXPECT_EQ(Owned(), before + 5);
}

// No death event comes before this end, so the payment has to come from the end of the run alone.
TEST_F(PowerUpRules, ARunThatAMissionEndsPaysToo) {
    const int before = Owned();
    Collect(2);
    EndRun("EndedByMission");
    EXPECT_EQ(Owned(), before + 2);
}

} // namespace
