/*
 * Checks that achievement progress follows the player statistics, and that progress made during a
 * run is stored only once the run is over. The statistics carry the counts and the events tell the
 * manager to look at them, so a test raises the counter first, then sends the event and runs a
 * frame before it reads the result. Progress is read from the live profile as a percentage for
 * each achievement name.
 */
#include "profile/achievements/Achievement.h"

#include "core/events/PQEventDispatch.h"
#include "profile/PlayerStateManager.h"
#include "profile/PlayerStateWriter.h"
#include "profile/PlayerStats.h"
#include "profile/achievements/AchievementsManager.h"
#include "profile/missions/Mission.h"
#include "shell/flow/GameFlow.h"
#include "tests/GameTest.h"

namespace {

using namespace Zephrun;

class Achievements : public GameTest {
protected:
    using Stat = PlayerStats::GenericStat;

    // An achievement has no entry until its progress is first stored, which differs from an entry
    // of 0.
    static const TextMap<float>& Progress() { return PlayerState::Instance()->AchievementProgress; }
    // The statistic goes up before the event is sent, so that the handlers of the event already
    // find the new count.
    static void CompleteMission() {
        PlayerStats::IncreaseStatBy(Stat::MissionsCompleted, 1);
        Object& object = Object::Make("mission");
        object.SetActive(false); // the manager must not see it
        PQEventDispatch::GenerateEvent(EventNames::OnMissionCompleted, object.Add<Mission>());
    }
    // The handlers receive the writer, so it is disposed of only after the event has been
    // delivered.
    static void UnlockCharacter() {
        PlayerStateWriter writer("Unlock");
        PQEventDispatch::GenerateEvent(EventNames::OnUnlockCharacter, writer);
        writer.Dispose();
    }
    static int CountTransactions() {
        return static_cast<int>(
            std::ranges::count(PlayerStateManager::Instance()->PlayerStateDataTransactions(),
                               "Achievement progress", &PlayerStateDataTransaction::m_transactionName));
    }
};

TEST_F(Achievements, FollowTheStatisticsAndEventsOfTheirTypes) {
    Start();
    // The returned function holds a reference to the event, not a copy, so the event must outlive
    // the table of cases.
    const auto raise = [](const BusEvent<>& event) {
        return [&event] { PQEventDispatch::GenerateEvent(event); };
    };
    // Expected lists only the entries that a case changes. Three unlocked characters give 100 for
    // the goal of three and 50 for AllCouriers. CompleteMission adds one mission to the 24, and 25
    // missions make 62.5 percent of the gold goal.
    const struct {
        std::vector<std::pair<Stat, int64_t>> Counts;
        std::function<void()> Raise;
        TextMap<float> Expected;
    } cases[] = {
        {{{Stat::CharactersUnlocked, 3}},
         UnlockCharacter,
         {{"FirstCourier", 100}, {"ThreeCouriers", 100}, {"AllCouriers", 50}}},
        {{{Stat::CharactersFullyUpgraded, 1}},
         raise(EventNames::OnUpgradeCharacter),
         {{"FirstAce", 100}, {"ThreeAces", 100.0f / 3}}},
        {{{Stat::SpritesUnlocked, 1}},
         raise(EventNames::OnUnlockSprite),
         {{"SecondLantern", 100}, {"ThirdLantern", 50}}},
        {{}, raise(EventNames::OnEvolveSprite), {{"BrightestLantern", 0}}},
        {{{Stat::SpritesEvolved, 1}},
         raise(EventNames::OnEvolveSprite),
         {{"FirstEvolution", 100}, {"BrightestLantern", 0}}},
        {{{Stat::DailyEventPlayed, 4}, {Stat::RankingEventPlayed, 1}},
         raise(EventNames::OnEventCompleted),
         {{"FirstEvent", 100}, {"EveryEvent", 50}}},
        {{}, raise(EventNames::EventPlayerRankChanged), {}},
        {{},
         raise(EventNames::OnIncreaseXPLevel),
         {{"LevelBronze", 20}, {"LevelSilver", 10}, {"LevelGold", 5}}},
        {{{Stat::MissionsCompleted, 24}},
         CompleteMission,
         {{"MissionsBronze", 100}, {"MissionsSilver", 100}, {"MissionsGold", 62.5f}}},
        {{{Stat::SwappedCharacters, 25}},
         raise(EventNames::EndTeamSwap),
         {{"SwapsSilver", 50}, {"SwapsGold", 5}}},
    };
    // Collects the changes of the cases so far. Comparing the whole map each time also catches an
    // event that alters the progress of an unrelated achievement.
    TextMap<float> expected;
    for (const auto& [counts, raiseEvent, changes] : cases) {
        for (const auto& [stat, count] : counts) PlayerStats::IncreaseStatBy(stat, count);
        raiseEvent();
        RunFrame();
        for (const auto& [name, progress] : changes) expected[name] = progress;
        EXPECT_EQ(Progress(), expected);
    }
    // Only entries at 100 count: two for couriers, two for missions, and one each for aces,
    // lanterns, evolutions and events.
    EXPECT_EQ(AchievementsManager::Instance()->CalcNumAchievementsUnlocked(), 8);
}

TEST_F(Achievements, ProgressOfARunIsStoredInOneTransactionAfterIt) {
    Start();
    StartRun();
    CompleteMission();
    CompleteMission();
    UnlockCharacter();
    RunFor(0.2);
    // Three events have been sent and frames have passed, but nothing may be stored while the run
    // lasts.
    EXPECT_TRUE(Progress().empty());

    PlayerStateWriter writer("End of Run");
    PQEventDispatch::GenerateEvent(EventNames::EndRunning, writer, "Completed");
    writer.Dispose();
    // The end of the run takes time to complete, and the frame after it gives the manager the
    // chance to store the progress.
    RunUntil([] { return !GameFlow::RunInProgress(); });
    RunFrame();
    EXPECT_EQ(Progress().at("MissionsBronze"), 20);
    EXPECT_TRUE(Progress().contains("AllCouriers"));
    // Two missions and one unlock share a single transaction instead of creating one each.
    EXPECT_EQ(CountTransactions(), 1);
}

} // namespace
