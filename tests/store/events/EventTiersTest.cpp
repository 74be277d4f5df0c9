#include "core/save/PQPropertyList.h"
#include "profile/PlayerStateWriter.h"
#include "server/ServerDispatch.h"
#include "store/events/EventLeaderboard.h"
#include "store/events/EventsController.h"
#include "tests/EventFixtures.h"
#include "tests/GameTest.h"

namespace Zephrun {
namespace {

using enum EventDef::EventType;

std::vector<EventRewardDef> Tiers(std::initializer_list<int32_t> thresholds) {
    std::vector<EventRewardDef> tiers;
    for (const int32_t threshold : thresholds) tiers.emplace_back().m_threshold = threshold;
    return tiers;
}

RewardDef PrizeOf(const std::string& product, int32_t quantity) {
    RewardDef prize;
    prize.m_productId = product;
    prize.m_quantity = quantity;
    return prize;
}

EventLeaderboardEntry RowOf(int64_t playerId, int64_t score) {
    EventLeaderboardEntry row;
    row.m_playerId = playerId;
    row.m_score = score;
    return row;
}

class EventInGame : public GameTest {
protected:
    EventInGame() { Start(); }
};

TEST(EventRewardTiers, AreReachedByScoreOrRank) {
    platform::Engine engine;
    const auto event = MakeEvent([](EventDef& data) {
        data.m_progressRewards = Tiers({500, 100, 250});
        data.m_rewards = Tiers({10, 1, 3});
    });
    EXPECT_EQ(event->Target(), 500);
    for (const auto& [progress, completed] :
         {std::pair(0, 0), {99, 0}, {100, 1}, {249, 1}, {499, 2}, {500, 3}, {9000, 3}}) {
        event->SetProgress(progress);
        EXPECT_EQ(event->GetNumProgressRewardsCompleted(), completed) << progress;
        EXPECT_EQ(event->AllProgressRewardsCompleted(), completed == 3) << progress;
        EXPECT_EQ(event->IsProgressRewardAwarded(completed), false) << progress;
    }
    event->SetProgress(295);
    EXPECT_EQ(event->PercentageComplete(), 59) << "the pages cut the fraction";
    for (const auto& [place, tier] : {std::pair(0, 0), {1, 1}, {2, 1}, {3, 2}, {9, 2}, {10, 3}, {99, 3}})
        EXPECT_EQ(event->CalcRewardIndexFromRank(place), tier) << place;
    EXPECT_TRUE(event->IsRankingPlaceRewarded(10));
    EXPECT_FALSE(event->IsRankingPlaceRewarded(11));
    for (const auto& [tier, ranks] : {std::pair(-1, 0), {0, 1}, {1, 2}, {2, 7}, {3, 0}})
        EXPECT_EQ(event->CalcNumRanksForRewardIndex(tier), ranks) << tier;
    EXPECT_EQ(MakeEvent()->CalcRewardIndexFromRank(0), -1);
}

TEST(EventBands, InterpolateTheStandingOfAPlayer) {
    platform::Engine engine;
    const auto event = MakeEvent([](EventDef& data) { data.m_type = Global; });
    EXPECT_EQ(event->CalcPlayerGlobalPercentage(), 100);
    std::vector<EventSegmentEntry> bands(3);
    for (const auto& [index, score, percent] : {std::tuple(0, 1000, 1), {1, 500, 10}, {2, 100, 50}}) {
        bands[index].m_score = score;
        bands[index].m_percent = percent;
    }
    event->SetSegments(bands);
    for (const auto& [score, percentage, position] :
         {std::tuple(2000, 1.0f, 1), {1000, 1.0f, 1}, {750, 5.5f, 2}, {50, 75.0f, 4}, {0, 100.0f, 4}}) {
        event->SetGlobalProgress(score, 0);
        EXPECT_DOUBLE_EQ(event->CalcPlayerGlobalPercentage(), percentage) << score;
        int32_t rank = 0, total = 0;
        event->LocalPlayerRanking(rank, total);
        EXPECT_EQ(std::pair(rank, total), std::pair(position, 3)) << score;
    }
}

TEST(EventBands, APlayerJustOutsideABandDoesNotSeeItsPercentage) {
    platform::Engine engine;
    const auto event = MakeEvent([](EventDef& data) { data.m_type = Global; });
    std::vector<EventSegmentEntry> bands(2); // counted from the progress of all players
    bands[0].m_score = 60'120'000;
    bands[0].m_percent = 10;
    bands[1].m_score = 60'050'000;
    bands[1].m_percent = 25;
    event->SetSegments(bands);
    for (const auto& [score, percentage] :
         {std::pair(60'120'000, 10), {60'119'999, 11}, {60'050'000, 25}, {60'049'999, 26}}) {
        event->SetGlobalProgress(score, 0);
        EXPECT_EQ(event->PlayerGlobalPercentage(), percentage) << score;
    }
}

TEST_F(EventInGame, OnlyThePlayersOwnRunsLeadToABetterBand) {
    const auto event = MakeEvent([](EventDef& data) { data.m_type = Global; });
    std::vector<EventSegmentEntry> bands(2);
    bands[0].m_score = 1'000'500;
    bands[0].m_percent = 10;
    bands[1].m_score = 1'000'000;
    bands[1].m_percent = 50;
    event->SetGlobalProgress(1'000'000, 3'600'000);
    event->SetSegments(bands);
    const auto wait = [&] {
        for (int frame = 0; frame < 120; ++frame) {
            RunFrame();
            event->Update();
        }
    };
    wait();
    EXPECT_NEAR(event->Progress(), 1'002'000, 100);
    EXPECT_EQ(event->CalcPlayerGlobalPercentage(), 50);

    PlayerStateWriter writer("A run of the event");
    event->ReportRun(writer, 250, {});
    writer.Dispose();
    wait();
    EXPECT_EQ(event->CalcPlayerGlobalPercentage(), 30);
    EXPECT_TRUE(event->IsPlayerSegment(1));
}

TEST_F(EventInGame, TheTopPrizeIsInTheHighestCategory) {
    const auto topPrize = [](std::vector<RewardDef> prizes) {
        EventRewardDef tier;
        tier.m_rewardList = std::move(prizes);
        std::string product;
        int32_t quantity = -1;
        EventReward::CreateFromServerData(tier).GetTopPrize(product, quantity);
        return Format("{0} {1}", quantity, product);
    };
    EXPECT_EQ(topPrize({}), "0 GoldRing");
    EXPECT_EQ(topPrize({PrizeOf("KorrinRing", 5)}), "5 KorrinRing");
    EXPECT_EQ(topPrize({PrizeOf("GoldRing", 500), PrizeOf("KorrinRing", 5), PrizeOf("SpriteBox", 1)}),
              "1 SpriteBox");
    EXPECT_EQ(topPrize({PrizeOf("KorrinRing", 5), PrizeOf("GoldRing", 500)}), "500 GoldRing")
        << "the first prize only counts if no later one is above XP";
}

TEST_F(EventInGame, ADayRunsFromMidnightToMidnightInThePlayersTimeZone) {
    setenv("TZ", "CST-8", /*overwrite*/ 1);
    tzset();
    const auto event = MakeEvent([](EventDef& data) {
        data.m_type = Daily;
        data.m_startTimeUTC =
            platform::DateTime(platform::DateTime(std::chrono::year(2027) / 1 / 2)).ToUnixMilliseconds();
    });
    EXPECT_EQ(event->Def().StartTime().ToText(), "1/1/2027 4:00:00 PM");
    EXPECT_EQ(event->Def().Expiry().ToText(), "1/2/2027 4:00:00 PM");
}

TEST_F(EventInGame, TheCountdownEndsWithTheEvent) {
    const auto event =
        MakeEvent([](EventDef& data) { data.m_endTimeUTC = PQTime::GetUnixTimestampMilliseconds() + 1500; });
    EXPECT_NE(event->TimeRemainingSimple(), "");
    RunFor(1);
    EXPECT_NE(event->TimeRemainingSimple(), "");
    RunFor(1);
    EXPECT_EQ(event->TimeRemainingSimple(), "");
}

// What a broken or hostile server may send.
TEST_F(EventInGame, SurvivesAnyDefinition) {
    const auto event = MakeEvent([](EventDef& data) {
        data.m_type = 99;
        data.m_state = -3;
        data.m_title = "{0} {1} {0,2000000000} {";
        data.m_info = std::string(20, '{');
        data.m_cost = std::numeric_limits<int32_t>::min();
        data.m_requiredXP = data.m_displaySlot = std::numeric_limits<int32_t>::min();
        data.m_requiredCharacter = "99";
        data.m_specialLineUp = ",,,,Velko,99,";
        data.m_startTimeUTC = std::numeric_limits<int64_t>::max();
        data.m_endTimeUTC = std::numeric_limits<int64_t>::min();
        data.m_scoringStat = "../../etc";
        data.m_progressRewards = Tiers({std::numeric_limits<int32_t>::min(), -1, 0});
        data.m_rewards = Tiers({-5, -5, std::numeric_limits<int32_t>::max()});
    });
    EXPECT_LT(event->Title().size(), 200u);
    EXPECT_FALSE(event->Info().empty() || event->TimeStatus().empty());
    EXPECT_EQ(event->Cost(), 0);
    EXPECT_EQ(event->PercentageComplete(), 0);
    event->SetProgress(std::numeric_limits<int64_t>::max());
    event->SetGlobalProgress(std::numeric_limits<int64_t>::max(), std::numeric_limits<int64_t>::max());
    event->Update();
    EXPECT_EQ(event->Def().RequiredCharacter(), CharacterDefines::Type::None);
    EXPECT_EQ(event->EstimateRank(0), 1);
    event->SetLeaderboard(std::vector{RowOf(1, std::numeric_limits<int64_t>::min()), RowOf(1, 5)},
                          std::numeric_limits<int32_t>::min(), false);
    EXPECT_EQ(event->GetUserScore(0), 5);

    EXPECT_EQ(event->CalcNumRanksForRewardIndex(2), std::numeric_limits<int32_t>::max() - 1);
    const auto endless = MakeEvent([](EventDef& data) { data.m_progressRewards.resize(100'000); });
    EXPECT_EQ(endless->GetNumProgressRewards(), 100);
}

TEST_F(EventInGame, IsRestoredFromASaveEvenIfTheSaveIsDamaged) {
    const auto event = MakeEvent([](EventDef& data) {
        data.m_title = "EVENT_NAME_OPTION1";
        data.m_scoringStat = "collect_rings";
        data.m_type = Ranking;
        data.m_requiredCharacter = "Fenlo";
        data.m_progressRewards = Tiers({100, 250});
        data.m_rewards = Tiers({3});
        data.m_params.emplace_back().m_key = "updatescorenotadd";
        data.m_params.back().m_value = "true";
    });
    event->SetProgress(120);
    event->SetLeaderboard(std::vector{RowOf(1, 900), RowOf(2, 700)}, 2, true);
    PQPropertyList save;
    event->OnPropertyStoreSave(save, "Event_0");

    const auto describe = [](const Event& loaded) {
        return Format("{0}|{1}|{2}|{3}|{4}|{5}|{6}", loaded.Title(), loaded.Progress(), loaded.Target(),
                      loaded.GetNumRankingRewards(), loaded.GetNumEntriesInLeaderboard(),
                      loaded.GetPromotionRank(), loaded.Def().UpdateScoreNotAdd());
    };
    const std::string saved = describe(*event);
    EXPECT_EQ(saved, "乘风而行|120|250|1|2|2|True");
    EXPECT_EQ(describe(*Event::OnPropertyStoreLoad(save, "Event_0")), saved);

    for (const char* count : {"Event_LeaderboardSize", "Event_NumProgressRewards", "Event_NumRankingRewards",
                              "Event_SegmentsSize"})
        save.AddProperty(std::string("Event_0") + count, 2'000'000'000);
    save.AddProperty("Event_0Event_Classification", "Nonsense");
    save.AddProperty("Event_0Event_Start", "yesterday");
    EXPECT_EQ(describe(*Event::OnPropertyStoreLoad(save, "Event_0")), saved);
}

} // namespace
} // namespace Zephrun
