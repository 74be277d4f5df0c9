#include "platform/text/Format.h"
#include "platform/text/Parse.h"
#include "profile/PlayerState.h"
#include "profile/PlayerStats.h"
#include "standins/server/EventRivals.h"
#include "standins/server/ServerContent.h"
#include "tests/CasualPlayer.h"
#include "tests/EventFixtures.h"
#include "tests/PrizeWorth.h"

#include <gtest/gtest.h>

#include <fstream>
#include <iomanip>
#include <numeric>

namespace {

using namespace Zephrun;

// In gold rings. A companion counts as what it is sold for.
double WorthOf(const EventRewardDef& reward) {
    return std::accumulate(reward.m_rewardList.begin(), reward.m_rewardList.end(), 0.0,
                           [](double sum, const RewardDef& prize) {
                               return sum + WorthOfPrize(prize.m_productId, prize.m_quantity, 100);
                           });
}

// Adds up the rings of both kinds that the player receives, whatever becomes of them.
class Purse : public GameDriver {
public:
    using GameDriver::GameDriver;

    void RunFrame() override {
        GameDriver::RunFrame();
        const PlayerState* const profile = PlayerState::Instance();
        if (!profile) return;
        const double gold = profile->Rings, premium = 100.0 * profile->KorrinRings();
        if (m_gold >= 0) Income += std::max(gold - m_gold, 0.0) + std::max(premium - m_premium, 0.0);
        m_gold = gold;
        m_premium = premium;
    }

    double Income = 0;

private:
    double m_gold = -1;
    double m_premium = 0;
};

struct RunsOfAKind {
    int Count = 0;
    double Seconds = 0;
    double Income = 0;
    std::vector<int64_t> Scores;
};

// An event of this kind that is open on the test's date.
std::shared_ptr<Event> OpenNow(const EventDef& definition) {
    return MakeEvent([&](EventDef& data) {
        const EventDef now = std::exchange(data, definition);
        data.m_eventId = now.m_eventId;
        data.m_state = now.m_state;
        data.m_startTimeUTC = now.m_startTimeUTC;
        data.m_endTimeUTC = now.m_endTimeUTC;
    });
}

// Lets the player play one run of the event, or a plain one, claim its prizes and sell surplus companions.
void PlayOneOf(CasualPlayer& player, Purse& purse, const EventDef* definition, RunsOfAKind& runs) {
    purse.Income = 0;
    if (definition) {
        const std::shared_ptr<Event> event = OpenNow(*definition);
        player.PlayRunOf(event);
        runs.Scores.push_back(event->PlayerProgress());
    } else {
        player.PlayRun();
    }
    player.SpendPossessions();
    ++runs.Count;
    runs.Seconds += player.RunTime();
    runs.Income += purse.Income;
    EXPECT_EQ(purse.TakeErrors(), std::vector<std::string>());
}

// What the event pays for so many of the runs, in the lowest league.
double PrizesFor(const EventCalendar::Occurrence& event, std::span<const int64_t> runs) {
    const bool isBestRun = event.Variant->m_type == EventDef::Ranking;
    const int64_t score =
        isBestRun ? std::ranges::max(runs) : std::accumulate(runs.begin(), runs.end(), int64_t{});
    double worth = 0;
    for (const EventRewardDef& reward : event.Variant->m_progressRewards)
        if (event.Variant->m_type == EventDef::Global || reward.m_threshold <= score)
            worth += WorthOf(reward);
    std::ptrdiff_t better = std::ranges::count_if(
        event.Kind->Bands, [&](const EventCalendar::Band& band) { return band.Score > score; });
    if (event.Kind->Rivals.Count > 0)
        better +=
            std::ranges::count_if(EventRivals::LeaderboardAt(event, 0, event.End),
                                  [&](const EventLeaderboardEntry& rival) { return rival.m_score > score; });
    for (const EventRewardDef& reward : event.Variant->m_rewards)
        if (reward.m_threshold > better) return worth + WorthOf(reward);
    return worth;
}

// The average over all series of so many runs. A daily event closes after its last prize.
double PrizesOfARun(const EventCalendar::Occurrence& event, const std::vector<int64_t>& scores, int count) {
    const EventDef& definition = *event.Variant;
    double sum = 0;
    for (std::size_t first = 0; first < scores.size(); ++first) {
        std::vector<int64_t> runs;
        int64_t total = 0;
        while (std::ssize(runs) < count && (definition.m_type != EventDef::Daily ||
                                            total < definition.m_progressRewards.back().m_threshold)) {
            runs.push_back(scores[(first + runs.size()) % scores.size()]);
            total += runs.back();
        }
        sum += PrizesFor(event, runs) / static_cast<double>(runs.size());
    }
    return sum / static_cast<double>(scores.size());
}

// Lets a beginner play so many runs of each live event, each after a plain run, and writes to
// build/event_prizes_SEED.txt what they bring. All worths are in gold rings. A ticket costs two premium
// rings, or 200. The skill 3 is a good player.
//
//     ZEPHRUN_EVENT_ROUNDS=10 ZEPHRUN_SKILL=1 ./test --optimised EventPrizes
TEST(EventPrizes, LongComparison) {
    const auto setting = [](const char* name, double otherwise) {
        const char* value = std::getenv(name);
        return ParseNumber<double>(value ? value : "").value_or(otherwise);
    };
    const double rounds = setting("ZEPHRUN_EVENT_ROUNDS", 0);
    if (rounds == 0) GTEST_SKIP() << "only on request";
    const ServerContent content = ServerContent::Read("", SOURCE_FOLDER "/data/standins/events.xml");
    std::vector<EventCalendar::Occurrence> events; // one of each variant
    constexpr int64_t hour = 60 * 60 * 1000;
    for (int64_t time = 500'000 * hour; time < 500'400 * hour; time += hour)
        for (const EventCalendar::Occurrence& event : content.Events.ListedAt(time))
            if (std::ranges::count(events, event.Variant, &EventCalendar::Occurrence::Variant) == 0)
                events.push_back(event);

    const int seed = GTEST_FLAG_GET(random_seed);
    Purse purse(seed);
    purse.Start();
    CasualPlayer player(purse, seed);
    player.SetSkill(setting("ZEPHRUN_SKILL", 1));
    RunsOfAKind plain;
    std::vector<RunsOfAKind> runs(events.size());
    for (int round = 0; round < rounds; ++round) {
        for (std::size_t i = 0; i < events.size(); ++i) {
            PlayOneOf(player, purse, nullptr, plain);
            PlayOneOf(player, purse, events[i].Variant, runs[i]);
        }
    }

    std::ofstream table(Format("build/event_prizes_{0}.txt", seed));
    table << std::fixed << std::setprecision(0);
    const auto write = [&](std::string_view name, const RunsOfAKind& played) {
        table << name << ": " << played.Seconds / played.Count << " s, " << played.Income / played.Count
              << " gold";
    };
    write("plain run", plain);
    for (std::size_t i = 0; i < events.size(); ++i) {
        table << std::endl;
        const std::vector<int64_t>& scores = runs[i].Scores;
        write(events[i].Variant->m_title + " " + events[i].Variant->m_scoringStat, runs[i]);
        table << ", score " << std::accumulate(scores.begin(), scores.end(), 0.0) / runs[i].Count
              << ", and prizes after";
        for (const int count : {1, 2, 3, 4, 5, 8, 12, 20})
            table << "  " << count << " runs: " << PrizesOfARun(events[i], scores, count);
    }
}

} // namespace
