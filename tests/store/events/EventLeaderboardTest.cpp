#include "store/events/EventLeaderboard.h"
#include "core/save/PQPropertyList.h"
#include "platform/data/Resources.h"
#include "platform/objects/Object.h"
#include "server/ServerDispatch.h"
#include "shell/text/PQStrings.h"
#include "tests/platform/EngineTest.h"

namespace Zephrun {
namespace {

EventLeaderboardEntry EntryOf(int64_t playerId, int64_t score, std::string name = "") {
    EventLeaderboardEntry entry;
    entry.m_playerId = playerId;
    entry.m_score = score;
    entry.m_name = std::move(name);
    return entry;
}

class EventLeaderboardTest : public EngineTest {
protected:
    std::vector<int64_t> Ids() const {
        std::vector<int64_t> ids;
        for (int32_t i = 0; i < m_board.GetNumEntries(); ++i) ids.push_back(m_board.GetPlayerId(i));
        return ids;
    }

    EventLeaderboard m_board;
};

TEST_F(EventLeaderboardTest, ListsEachPlayerOnceByScoreAndName) {
    m_board.CreateFromServerData(
        {EntryOf(1, 500, "B"), EntryOf(2, 900), EntryOf(3, 700, "A"), EntryOf(1, 700, "B")}, 2);
    EXPECT_EQ(Ids(), (std::vector<int64_t>{2, 3, 1}));
    EXPECT_EQ(m_board.GetPromotionRank(), 2);
    EXPECT_EQ(m_board.GetRanking(1), 3);
    EXPECT_EQ(m_board.GetRanking(9), 0);
    EXPECT_EQ(m_board.GetLeaderboardScoresAboveId(3).size(), 1);
    EXPECT_EQ(m_board.GetLeaderboardScoresBelowId(3).size(), 1);
    for (const auto& [score, index] :
         std::initializer_list<std::pair<int64_t, int32_t>>{{1000, -1}, {900, 0}, {800, 0}, {700, 2}, {1, 2}})
        EXPECT_EQ(m_board.GetNextLeaderboardScoreAboveScoreIndex(score), index) << score;

    m_board.UpdateScore(1, 600, "ignored");
    m_board.UpdateScore(4, 800, "new");
    EXPECT_EQ(Ids(), (std::vector<int64_t>{2, 4, 3, 1}));
    EXPECT_EQ(m_board.GetUserScore(3), 700);
    m_board.UpdateRank(1, 5);
    m_board.Sort(true);
    EXPECT_EQ(Ids(), (std::vector<int64_t>{1, 2, 4, 3}));
    m_board.CreateFromServerData({}, 9);
    EXPECT_EQ(m_board.GetNumEntries(), 0);
}

TEST_F(EventLeaderboardTest, TellsAnEmptyListFromNone) {
    EXPECT_EQ(m_board.GetNumEntriesSafe(), -1);
    m_board.CreateFromFriendLeaderboardResponse(nullptr);
    EXPECT_EQ(m_board.GetNumEntriesSafe(), 0);
    m_board.CreateFromServerData({EntryOf(1, 500)}, 2);
    EXPECT_EQ(m_board.GetNumEntriesSafe(), 1);
    m_board.CreateFromServerData({}, 2);
    EXPECT_EQ(m_board.GetNumEntriesSafe(), -1);
}

TEST_F(EventLeaderboardTest, OfTooManyPlayersTheBestAndTheLocalOneAreKept) {
    const int64_t player = ServerDispatch::SafeLocalPlayerID();
    std::vector<EventLeaderboardEntry> entries{EntryOf(player, -1)};
    for (int64_t score = 0; score < 50'000; ++score) entries.push_back(EntryOf(score + 1000, score));
    m_board.CreateFromServerData(entries, 0);
    EXPECT_EQ(m_board.GetNumEntries(), 1000);
    EXPECT_EQ(m_board.GetRanking(50'999), 1);
    EXPECT_EQ(m_board.GetRanking(player), 1000);
}

TEST_F(EventLeaderboardTest, ARefreshRenewsOnlyTheRivals) {
    GetFriendLeaderboardResponse response;
    response.m_entries = {EntryOf(1, 500)};
    m_board.CreateFromFriendLeaderboardResponse(&response);
    EXPECT_EQ(Ids(), std::vector<int64_t>{1});
    const std::vector<FakeFriendsInfo::FakeFriend> rivals{{-2, "Velko", 400}, {-3, "-", 600}};
    FakeFriendsInfo& info = Object::Make("rivals").Add<FakeFriendsInfo>();
    Property(FakeFriendsInfo::s_class, "m_fakeFriendsList").Write(&info, &rivals);
    for (int i = 0; i < 2; ++i) m_board.LocalRefresh();
    EXPECT_EQ(Ids(), (std::vector<int64_t>{-3, 1, -2}));
    EXPECT_EQ(m_board.GetUserName(2), "维可");
    EXPECT_EQ(m_board.GetUserName(0), ServerDispatchFriends::GetFakeNameFor(-3));

    PQPropertyList save;
    EventLeaderboard::OnPropertyStoreSave(m_board, save, "Event_0");
    m_board = EventLeaderboard::OnPropertyStoreLoad(save, "Event_0");
    EXPECT_EQ(Ids(), (std::vector<int64_t>{-3, 1, -2}));
    EXPECT_EQ(m_board.GetEntryType(0), EventLeaderboard::LeaderboardEntryType::FakeFriend);
}

TEST_F(EventLeaderboardTest, AStoredBoardListsEachPlayerOnceAndCompletesItsRows) {
    PQPropertyList save;
    EventLeaderboard::OnPropertyStoreSave({}, save, "");
    EXPECT_FALSE(save.PropertyValid("Event_LeaderboardRankUp"));
    const std::vector<EventLeaderboardEntry> rows{EntryOf(1, 500, "A"), EntryOf(2, 600),
                                                  EntryOf(1, 700, "B")};
    save.AddProperty("Event_LeaderboardSize", rows.size());
    for (std::size_t i = 0; i < rows.size(); ++i) {
        save.AddProperty(Format("Event_LeaderboardPlayerId{0}", i), rows[i].m_playerId);
        save.AddProperty(Format("Event_LeaderboardScore{0}", i), rows[i].m_score);
        save.AddProperty(Format("Event_LeaderboardName{0}", i), rows[i].m_name);
    }
    m_board = EventLeaderboard::OnPropertyStoreLoad(save, "");
    EXPECT_EQ(Ids(), (std::vector<int64_t>{1, 2}));
    EXPECT_EQ(m_board.GetUserScore(0), 700);
    EXPECT_EQ(m_board.GetUserName(0), "A");
    EXPECT_EQ(m_board.GetEntryType(0), EventLeaderboard::LeaderboardEntryType::Friend);
    EXPECT_EQ(m_board.GetPromotionRank(), 4);
}

// A server may list rivals under the names of the game's characters.
TEST_F(EventLeaderboardTest, CharactersHaveTheirLocalisedNames) {
    Resources::AddFolder(SOURCE_FOLDER "/data");
    const auto table = Resources::Load<PQStrings>("Language Strings/Strings_Chinese_Simplified");
    ASSERT_TRUE(table);
    table->GenerateStringLookUp(false);
    for (const std::string name : {"Velko", "Umbrik", "Fenlo", "Pella", "Brakka", "Wyndie", "Vixa"}) {
        m_board.CreateFromServerData({EntryOf(1, 1, name)}, 1);
        EXPECT_EQ(m_board.GetUserName(0), table->GetString("NAME_" + name));
    }
    Resources::Reset();
}

} // namespace
} // namespace Zephrun
