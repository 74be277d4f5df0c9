/*
 * Checks what the pause screen tells about the current event: the ranks around the player, the
 * bands of a global event, or the prizes of a progress event. The fixture opens the pause page
 * directly, without a run. A test builds an event, fills in its leaderboard or progress, and hands
 * it to Show(), which makes it the last active event and switches the panel off and on. The texts
 * are then read back from the labels of the rows.
 */
#include "ui/pause/PauseScreenEventInfo.h"

#include "platform/interface/Text.h"
#include "screens/events/RankingEventEntryPicker.h"
#include "server/ServerDispatch.h"
#include "store/events/EventLeaderboard.h"
#include "store/events/EventsController.h"
#include "tests/AllocationCount.h"
#include "tests/EventFixtures.h"
#include "tests/GameTest.h"
#include "ui/stacks/MenuSystem.h"

namespace {

using namespace Zephrun;

class PausedEvent : public GameTest {
protected:
    PausedEvent() {
        Start();
        MenuSystem::Instance()->MoveToPage(MenuPageIdentifier::pause);
        WaitForPages();
    }

    // A leaderboard on which each place has 100 points more than the next one. The player may be absent.
    static void SetRanks(Event& event, int32_t players, int32_t playersPlace) {
        std::vector<EventLeaderboardEntry> rows;
        for (int32_t place = 1; place <= players; ++place) {
            EventLeaderboardEntry& row = rows.emplace_back();
            row.m_playerId = place == playersPlace ? ServerDispatch::SafeLocalPlayerID() : 5000 + place;
            row.m_score = (players - place + 1) * 100;
        }
        event.SetLeaderboard(rows, 3, true);
    }
    static Object& Panel() {
        // Inactive objects are included because the panel may be switched off when it is looked
        // up.
        return Scenes::FindFirst<PauseScreenEventInfo>(Object::Include::Inactive)->Owner();
    }
    void Show(const std::shared_ptr<Event>& event) {
        EventsController::SetLastActiveEvent(event);
        // The event has to be set before this: the panel is switched off and on so that it is
        // shown afresh with that event.
        Panel().SetActive(false);
        Panel().SetActive(true);
        RunFrame();
    }
    // The rank and the score in each visible row, the next reward first. The player's row has a star.
    static std::string Rows() {
        std::string rows;
        for (const auto* row : Panel().GetAllInSubtree<RankingEventEntryPicker>()) {
            // Finds a label by the name of its object. A missing label gives "?", which makes the
            // comparison fail visibly instead of reading through a null pointer.
            const auto text = [&](std::string_view name) {
                for (const Text* label : row->Owner().GetAllInSubtree<Text>())
                    if (label->Owner().Name() == name) return label->text;
                return std::string("?");
            };
            rows += text("rank") + ":" + text("rankScore") + (text("rankName") == "我" ? "* " : " ");
        }
        return rows;
    }
};

TEST_F(PausedEvent, ShowsTheRanksAroundThePlayer) {
    const auto event = MakeEvent([](EventDef& data) {
        data.m_type = EventDef::Ranking;
        for (const int32_t rank : {3, 10, 50}) data.m_rewards.emplace_back().m_threshold = rank;
    });
    struct Case {
        int32_t Players, Place, Score;
        const char* Rows;
    };
    for (const auto& [players, place, score, rows] : {
             // Place 5 is short of the reward for rank 3, so that rank comes first, followed by
             // the neighbours 4 to 6. The progress of 0 is lower than the 1,600 points on the
             // leaderboard, and the higher number is shown.
             Case{20, 5, 0, "3:1,800 4:1,700 5:1,600* 6:1,500 "},
             {20, 19, 0, "10:1,100 17:400 18:300 19:200* "},
             {20, 1, 0, "1:2,000* 2:1,900 3:1,800 "},
             {10, 0, 50, "10:100 9:200 10:100 11:50* "},
             {20, 5, 9999, "1:9,999* 2:2,000 3:1,900 "},
             {20, 5, 1850, "1:2,000 2:1,900 3:1,850* 4:1,800 "},
             {20, 4, 1750, "3:1,800 3:1,800 4:1,750* 5:1,600 "}, // the player's old row is skipped
             {1, 1, 500, "1:500* "},
             {0, 0, 500, "1:500* "},
         }) {
        // The leaderboard is rebuilt for each case because the rows depend on it as well as on the
        // progress. Progress above the stored score moves the player up: 1,850 points lie between
        // 1,900 and 1,800, which gives rank 3 instead of 5.
        SetRanks(*event, players, place);
        event->SetProgress(score);
        Show(event);
        EXPECT_EQ(Rows(), rows) << players << " players, place " << place << ", score " << score;
    }
}

TEST_F(PausedEvent, ARowDescribesAPlaceABandOrThePlayer) {
    const auto ranking = MakeEvent([](EventDef& data) {
        data.m_type = EventDef::Ranking;
        // Only ranks up to 8 win something, so the player's place 11 is shown as a dash.
        data.m_rewards.emplace_back().m_threshold = 8;
    });
    SetRanks(*ranking, 12, 11);
    // Less than the 200 points that place 11 of 12 has on the leaderboard. The two numbers tell
    // which source a row used.
    ranking->SetProgress(70);
    const auto global = MakeEvent([](EventDef& data) { data.m_type = EventDef::Global; });
    std::vector<EventSegmentEntry> bands(2);
    bands[0].m_score = 500;
    bands[0].m_percent = 10;
    bands[1].m_percent = 100;
    global->SetSegments(bands);
    // 250 points are halfway between the bands' limits of 500 and 0, so the player stands halfway
    // between 10% and 100%: 10 + 90 / 2 = 55.
    global->SetGlobalProgress(250, 0);

    Show(ranking);
    auto& row = *Panel().GetInSubtree<RankingEventEntryPicker>();
    const auto textsOf = [&](const std::shared_ptr<Event>& event, int32_t index, int32_t rank) {
        // A positive rank replaces the one found through the index. With index -1 there is no
        // leaderboard entry, and the row falls back on the event's progress of 70.
        rank > 0 ? row.FakeEntry(event, rank, index) : row.setup(event, index);
        std::string texts;
        for (const Text* label : row.Owner().GetAllInSubtree<Text>()) texts += label->text + "|";
        return texts;
    };
    EXPECT_EQ(textsOf(ranking, 10, 0), "-|我|200|") << "the rank wins nothing";
    EXPECT_EQ(textsOf(ranking, 10, 3), "3|我|200|");
    EXPECT_EQ(textsOf(ranking, -1, 0), "-|我|70|");
    EXPECT_EQ(textsOf(global, 0, 0), "前10%|||");
    EXPECT_EQ(textsOf(global, 1, 0), "前100%|我在前55%|我在前55%|");
}

TEST_F(PausedEvent, KeepsTheRankChangeMarkAndRefreshesWithoutAllocations) {
    const auto event = MakeEvent([](EventDef& data) { data.m_type = EventDef::Ranking; });
    SetRanks(*event, 20, 9);
    // Remembers place 9 for the comparison. The second leaderboard puts the player on place 5,
    // which is a rise.
    event->StoreLeaderboardPosition();
    SetRanks(*event, 20, 5);
    Show(event);
    RunFor(0.5);
    EXPECT_TRUE(IsVisible("rankUp"));
    EXPECT_FALSE(IsVisible("rankDown"));
    // The list is fetched before the count begins, since building this vector allocates memory
    // itself.
    const std::vector<RankingEventEntryPicker*> rows = Panel().GetAllInSubtree<RankingEventEntryPicker>();
    const AllocationCount allocations;
    for (RankingEventEntryPicker* row : rows) row->RefreshLayout();
    EXPECT_EQ(allocations.SinceStart(), 0);

    Show(event);
    EXPECT_FALSE(IsVisible("rankUp")) << "the rise has been shown";
}

TEST_F(PausedEvent, ShowsTheLastAndTheNextPrizeOfAProgressEvent) {
    const auto event = MakeEvent([](EventDef& data) {
        for (const int32_t score : {100, 400}) data.m_progressRewards.emplace_back().m_threshold = score;
    });
    // With rewards at 100 and 400, a progress of 150 has passed the first and is on the way to the
    // second. At 0 there is no last prize, and at 400 no next one.
    for (const auto& [progress, current, next] :
         {std::tuple(0, "", "0/100"), {150, "150/100", "150/400"}, {400, "400/400", ""}}) {
        event->SetProgress(progress);
        Show(event);
        RunFrame();
        for (const auto& [name, expected] : {std::pair("currentPrize", current), {"nextPrize", next}}) {
            const Object& box = *Panel().FindDescendant(name);
            // A box that is switched off counts as empty, whatever text its label still holds.
            EXPECT_EQ(box.IsActive() ? box.FindDescendant("progress")->Get<Text>()->text : "", expected)
                << progress;
        }
    }
}

} // namespace
