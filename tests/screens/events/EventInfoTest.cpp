#include "screens/events/EventInfo.h"

#include "profile/PlayerStateWriter.h"
#include "server/ServerDispatch.h"
#include "store/events/EventsController.h"
#include "tests/EventFixtures.h"
#include "tests/GameTest.h"
#include "ui/stacks/DialogSystem.h"
#include "ui/stacks/MenuSystem.h"

namespace Zephrun {
namespace {

class EventPage : public GameTest {
protected:
    static EventRewardDef Tier(int32_t threshold, const std::string& product, int32_t quantity = 1) {
        EventRewardDef tier;
        tier.m_threshold = threshold;
        RewardDef& reward = tier.m_rewardList.emplace_back();
        reward.m_productId = product;
        reward.m_quantity = quantity;
        return tier;
    }
    static std::shared_ptr<Event> MakeEventOf(EventDef::EventType type) {
        return MakeEvent([type](EventDef& data) {
            data.m_type = type;
            data.m_title = "风行世界";
            data.m_info = "EVENT_PROGRESS_RINGS";
            data.m_cost = 1;
            data.m_scoringStat = "collect_rings";
            if (type != EventDef::Ranking)
                data.m_progressRewards = {Tier(100, "GoldRing", 150), Tier(300, "KorrinRing", 2), Tier(600, "SilverBox"), Tier(1000, "GoldBox", 2)};
            if (type == EventDef::Ranking || type == EventDef::Global)
                data.m_rewards = {Tier(1, "GoldBox", 2), Tier(3, "GoldBox"), Tier(8, "SilverBox")};
        });
    }
    void Open(std::shared_ptr<Event> event) {
        EventInfo::SetEvent(std::move(event));
        MenuSystem::Instance()->MoveToPage(MenuPageIdentifier::Events_Info);
        WaitForPages();
    }
    static std::vector<EventLeaderboardEntry> Rivals() {
        std::vector<EventLeaderboardEntry> rows;
        for (int i = 0; i < 14; ++i) {
            EventLeaderboardEntry& row = rows.emplace_back();
            row.m_playerId = 900 + i;
            row.m_name = Format("玩家{0}", i + 1);
            row.m_score = 40000 - i * 2500;
        }
        return rows;
    }
};

TEST_F(EventPage, Photos) {
    Start();
    TapAndWait("start");
    PlayerStateWriter("t").PlayerState.AddTickets(5);
    auto progress = MakeEventOf(EventDef::Progress);
    progress->SetProgress(420);
    Open(progress);
    RunFor(1);
    Photograph("build/ev_progress.png");
    BackAndWait();
    progress->SetLeaderboard(Rivals(), 4, false);
    Open(progress);
    RunFor(1);
    Photograph("build/ev_progress_tabs.png");
    Tap("boardTab");
    RunFor(2);
    Photograph("build/ev_progress_board.png");
    BackAndWait();
    auto ranking = MakeEventOf(EventDef::Ranking);
    auto rows = Rivals();
    rows[9].m_playerId = ServerDispatch::SafeLocalPlayerID();
    ranking->SetLeaderboard(rows, 4, false);
    Open(ranking);
    RunFor(2);
    Photograph("build/ev_ranking.png");
    BackAndWait();
    Open(MakeEventOf(EventDef::Daily));
    RunFor(1);
    Photograph("build/ev_daily.png");
    BackAndWait();
    auto global = MakeEventOf(EventDef::Global);
    std::vector<EventSegmentEntry> segments(4);
    for (int i = 0; i < 4; ++i) { segments[i].m_percent = std::array{1, 5, 20, 50}[i]; segments[i].m_score = 1000 - 250 * i; }
    global->SetSegments(segments);
    global->SetGlobalProgress(250, 100000);
    Open(global);
    RunFor(1);
    Photograph("build/ev_global.png");
    Tap("boardTab");
    RunFor(1);
    Photograph("build/ev_global_board.png");
    BackAndWait();
    auto boss = MakeEvent([](EventDef& data) {
        data.m_type = EventDef::Ranking;
        data.m_title = "沃贝克的风暴";
        data.m_info = "打中沃贝克20次";
        data.m_endTimeUTC = data.m_startTimeUTC + 3'700'000;
        for (auto [key, value] : {std::pair("tutorialstringtop", "LABEL_FTUE_EVENT_VORBEK_01"), {"tutorialstringbottom", "LABEL_FTUE_EVENT_VORBEK_02"}, {"theme", "storm"}}) {
            auto& pair = data.m_params.emplace_back();
            pair.m_key = key;
            pair.m_value = value;
        }
    });
    Open(boss);
    RunFor(1);
    Photograph("build/ev_boss.png");
}

} // namespace
} // namespace Zephrun
