/*
 * Feeds generic events to the player statistics and checks which concrete counters move, when each
 * period's counters return to zero, and what a reload or a downloaded profile leaves of them.
 * Counters are raised and read through static calls on shared state, so the fixture's constructor
 * loads the profile before each test body. The periods end through dispatched events, revives and
 * a suspended engine, not by writing to a counter.
 */
#include "runner/character/Team.h"
#include "tests/AllocationCount.h"
#include "tests/profile/ProfileTest.h"

namespace {

using namespace Zephrun;
using Generic = PlayerStats::GenericStat;
using Stat = PlayerStats::Stat;

class Statistics : public ProfileTest {
protected:
    Statistics() { Load(); }

    // Reports one event and returns the statistics that it increased.
    static std::vector<Stat> Changed(Generic event) {
        // The snapshot covers the whole enumeration, so a statistic that rises unexpectedly by 5
        // also ends up in the result. The array starts uninitialised and is filled completely
        // before it is read.
        std::array<int64_t, PlayerStats::StatCount> before;
        for (std::size_t i = 0; i < before.size(); ++i)
            before[i] = PlayerStats::GetStat(static_cast<Stat>(i));
        PlayerStats::IncreaseStatBy(event, 5);
        std::vector<Stat> changed;
        for (std::size_t i = 0; i < before.size(); ++i) {
            // Only a rise of exactly 5 counts. The result is in enumeration order, which the
            // expected lists must follow.
            if (PlayerStats::GetStat(static_cast<Stat>(i)) == before[i] + 5)
                changed.push_back(static_cast<Stat>(i));
        }
        return changed;
    }
};

TEST_F(Statistics, EventIncreasesEveryDerivedStatistic) {
    using enum Stat;
    EXPECT_EQ(Changed(Generic::RingsCollected),
              (std::vector{RingsCollected_Run, RingsCollected_Session, RingsCollected_TotalDevice,
                           RingsCollected_TotalProfile, RingsCollected_Stage}));
    // An event need not have a counter for every period; this one has only its run counter.
    EXPECT_EQ(Changed(Generic::MinesDestroyed), std::vector{MinesDestroyed_Run});
}

TEST_F(Statistics, CountForTheRunningCharacter) {
    using enum Stat;
    using enum CharacterDefines::Type;
    Object& character = Object::Make("character");
    character.Add<Character>();
    // Only the middle place has a character object, and the middle type is Pella, so her counters
    // rise along with the general ones. Velko has a type but no object and stays at 0.
    Object::Make("team").Add<Team>().InitialiseCharacters({nullptr, &character, nullptr},
                                                          {Velko, Pella, Brakka});
    EXPECT_EQ(
        Changed(Generic::DistanceRun),
        (std::vector{DistanceRun_Run, DistanceRun_Session, DistanceRun_TotalDevice, DistanceRun_TotalProfile,
                     Pella_DistanceRun_Run, Pella_DistanceRun_Session, Pella_DistanceRun_TotalDevice,
                     Pella_DistanceRun_TotalProfile, DistanceRun_Stage}));
    EXPECT_EQ(PlayerStats::GetStatForCharacter(DistanceRun_Run, Pella), 5);
    EXPECT_EQ(PlayerStats::GetStatForCharacter(DistanceRun_Run, Velko), 0);
    EXPECT_EQ(PlayerStats::GetStatForCharacter(DistanceRun_Stage, Pella), 0) << "there is no such statistic";
}

TEST_F(Statistics, ResetWhenTheirPeriodEnds) {
    using enum Stat;
    PlayerStats::IncreaseStatBy(Generic::RingsCollected, 5);
    // The run counters are cleared before the new run is counted, otherwise Stages_Run would be 0
    // here instead of 1.
    PQEventDispatch::GenerateEvent(EventNames::StartRunning);
    EXPECT_EQ(PlayerStats::GetStat(RingsCollected_Run), 0);
    EXPECT_EQ(PlayerStats::GetStat(RingsCollected_Session), 5);
    EXPECT_EQ(PlayerStats::GetStat(NumberOfRuns_TotalProfile), 1);
    EXPECT_EQ(PlayerStats::GetStat(Stages_Run), 1);

    PlayerStats::IncreaseStatBy(Generic::KRRCollected, 2);
    // Leaving the tunnel ends the stage: the 2 disappears from the stage counter but stays in the
    // run counter.
    PQEventDispatch::GenerateEvent(EventNames::ExitTunnel);
    EXPECT_EQ(PlayerStats::GetStat(KRRCollected_Stage), 0);
    EXPECT_EQ(PlayerStats::GetStat(KRRCollected_Run), 2);
    m_stats.OnUsedRevive();
    m_stats.OnUsedRevive();
    EXPECT_EQ(m_stats.RunMarovoRevice(), 2);
    EXPECT_EQ(PlayerStats::GetStat(KRRCollected_BetweenRevives), 0);
    EXPECT_EQ(PlayerStats::GetStat(UsedRevive_Run), 2);

    // Suspending and resuming ends the session, while the device total keeps the 5 from the start
    // of the test.
    m_engine.SetSuspended(true);
    m_engine.SetSuspended(false);
    EXPECT_EQ(PlayerStats::GetStat(RingsCollected_Session), 0);
    EXPECT_EQ(PlayerStats::GetStat(RingsCollected_TotalDevice), 5);
}

TEST_F(Statistics, PlayTimeKeepsFractionsOfAMillisecond) {
    const int64_t before = PlayerStats::GetStat(Stat::TimeGameOpen_Session);
    // 100 frames of 16.7 ms make 1670 ms. Cutting each frame to whole milliseconds would give
    // 1600, and rounding each would give 1700.
    RunFrames(100, 0.0167);
    EXPECT_EQ(PlayerStats::GetStat(Stat::TimeGameOpen_Session) - before, 1670);
}

TEST_F(Statistics, DeviceTotalsStayLocalAndProfileTotalsFollowTheProfile) {
    using enum Stat;
    PlayerStats::IncreaseStatBy(Generic::RingsCollected, 5);
    PlayerStateWriter("commit").Dispose();
    Load();
    EXPECT_EQ(PlayerStats::GetStat(RingsCollected_Session), 0);
    EXPECT_EQ(PlayerStats::GetStat(RingsCollected_TotalDevice), 5);
    EXPECT_EQ(PlayerStats::GetStat(RingsCollected_TotalProfile), 5);

    // The download names only the profile total, so 77 replaces 5 there and the device total keeps
    // its own 5.
    m_manager.OnDownloadedNewState(DictionaryOf({{"ProfileAPIVersion", "8"},
                                                 {"ProfileDevelopmentVersion", "1"},
                                                 {"Stats.Item[RingsCollected_TotalProfile]", "77"}}),
                                   1);
    EXPECT_EQ(PlayerStats::GetStat(RingsCollected_TotalDevice), 5);
    EXPECT_EQ(PlayerStats::GetStat(RingsCollected_TotalProfile), 77);
}

TEST_F(Statistics, CountingAllocatesNothing) {
    // Created after the fixture has loaded, so that only the lines below are measured. The first
    // EXPECT_EQ is among them and must pass, because a failure message allocates too.
    const AllocationCount allocations;
    PlayerStats::IncreaseStatBy(Generic::DistanceRun, 1);
    EXPECT_EQ(PlayerStats::GetStatForCharacter(Stat::DistanceRun_Run, CharacterDefines::Type::Pella), 0);
    EXPECT_EQ(allocations.SinceStart(), 0);
}

} // namespace
