#include "store/events/EventLeaderboard.h"

#include "core/save/PQPropertyList.h"
#include "server/ServerDispatch.h"
#include "shell/text/LanguageStringIdentifier.h"
#include "shell/text/PQLanguage.h"

#include <unordered_map>

namespace Zephrun {
namespace {

// The names under which a server may list the game's own characters.
constexpr std::pair<std::string_view, std::string_view> ChianNames[] = {
    {"Velko", "维可"},      {"Vorbek", "沃贝克"},     {"Umbrik", "安布里"},    {"Fenlo", "芬洛"},
    {"Pella", "佩拉"},      {"Brakka", "布拉卡"},     {"Wyndie", "薇迪"},      {"Vixa", "维克莎"},
    {"Bovitron", "铁牛机"}, {"Scorchling", "灼灼虫"}, {"Stingvane", "嗡嗡蜂"}, {"Globbit", "咕噜怪"},
    {"Rollgrub", "滚滚虫"}, {"Blokko", "方块机"},     {"Pincerlot", "钳钳蟹"},
};

// A page makes an object for each row, and every save contains all of them. A player has far fewer friends.
constexpr std::size_t maxRows = 1000;

int64_t LimitScore(int64_t score) {
    constexpr int64_t limit = std::numeric_limits<int64_t>::max() / 4; // differences must not overflow
    return std::clamp(score, -limit, limit);
}

std::string KeyOf(std::string_view prefix, std::string_view field, int32_t index) {
    return Format("{0}Event_Leaderboard{1}{2}", prefix, field, index);
}

} // namespace

// --- One row ---

EventLeaderboardScore::EventLeaderboardScore(const EventLeaderboardEntry& entry)
    : m_playerId(entry.m_playerId),
      m_score(LimitScore(entry.m_score)),
      m_name(entry.m_name),
      m_rank(entry.m_playerRating) {
    if (m_playerId != ServerDispatch::SafeLocalPlayerID()) EntryType = LeaderboardEntryType::Friend;
    UpdatePlayerData(entry.m_snapshot.m_playerData1, entry.m_snapshot.m_playerData2);
}

EventLeaderboardScore::EventLeaderboardScore(const FakeFriendsInfo::FakeFriend& rival)
    : EntryType(LeaderboardEntryType::FakeFriend),
      m_playerId(rival.m_playerId),
      m_score(rival.m_score),
      m_name(rival.m_name) {}

EventLeaderboardScore::EventLeaderboardScore(const FriendRequestManager::PendingFriendRequest& request)
    : EntryType(LeaderboardEntryType::Request),
      Status(request.RequestCurrentStatus),
      m_playerId(request.RequestId),
      m_name(request.FriendCode) {}

void EventLeaderboardScore::UpdateEntryTypeAndStatus(LeaderboardEntryType type, RequestStatus status) {
    EntryType = type;
    Status = status;
}

void EventLeaderboardScore::UpdatePlayerData(int64_t playerData1, int64_t playerData2) {
    m_playerData.m_playerData1 = playerData1;
    m_playerData.m_playerData2 = playerData2;
    m_teamSnapShot = TeamSnapshot::fromServerSnapshot(m_playerData);
}

void EventLeaderboardScore::RemoveRequest() {
    if (EntryType != LeaderboardEntryType::Request) return;
    Status = RequestStatus::Deleted;
    if (FriendRequestManager* const requests = FriendRequestManager::Instance())
        requests->ChangeRequestStatus(m_name, RequestStatus::Deleted);
}

int32_t EventLeaderboardScore::GetXPLevel() const { return m_teamSnapShot ? m_teamSnapShot->XP() : -1; }
bool EventLeaderboardScore::Vip() const { return m_teamSnapShot && m_teamSnapShot->HasVip(); }
CharacterDefines::Type EventLeaderboardScore::GetCharacter(int32_t slot) const {
    return m_teamSnapShot ? m_teamSnapShot->CharacterForSlot(slot) : CharacterDefines::Type::None;
}
int32_t EventLeaderboardScore::GetSprite(int32_t slot) const {
    return m_teamSnapShot ? m_teamSnapShot->SpriteForSlot(slot) : -1;
}
int32_t EventLeaderboardScore::GetSpriteLevel(int32_t slot) const {
    return m_teamSnapShot ? m_teamSnapShot->SpriteLevelForSlot(slot) : -1;
}

// --- Building the leaderboard ---

void EventLeaderboard::CreateFromServerData(const std::vector<EventLeaderboardEntry>& entries,
                                            int32_t rankUpThreshold) {
    m_leaderboard.clear();
    m_hasList = false;
    if (entries.empty()) return;
    Merge(entries);
    m_promotionRank = rankUpThreshold;
    Sort();
}

void EventLeaderboard::CreateFromFriendLeaderboardResponse(const GetFriendLeaderboardResponse* response) {
    m_leaderboard.clear();
    if (response) Merge(response->m_entries);
    AddLocalRows();
}

void EventLeaderboard::LocalRefresh() {
    std::erase_if(m_leaderboard, [](const EventLeaderboardScore& row) {
        return row.EntryType == LeaderboardEntryType::FakeFriend ||
               row.EntryType == LeaderboardEntryType::Request;
    });
    AddLocalRows();
}

// Fills the empty leaderboard. Of too many players, it keeps the best and the player.
void EventLeaderboard::Merge(const std::vector<EventLeaderboardEntry>& entries) {
    std::unordered_map<int64_t, std::size_t> places; // by player id
    for (const EventLeaderboardEntry& entry : entries) {
        const auto [known, isNew] = places.emplace(entry.m_playerId, m_leaderboard.size());
        if (isNew) {
            m_leaderboard.emplace_back(entry);
        } else {
            int64_t& score = m_leaderboard[known->second].m_score;
            score = std::max(score, LimitScore(entry.m_score));
        }
    }
    if (m_leaderboard.size() <= maxRows) return;
    Sort();
    const auto player = Find(ServerDispatch::SafeLocalPlayerID());
    const auto last = m_leaderboard.begin() + maxRows - 1;
    if (player > last && player != m_leaderboard.end()) *last = std::move(*player);
    m_leaderboard.resize(maxRows);
}

void EventLeaderboard::AddLocalRows() {
    const auto add = [this](const Scores& rows) {
        m_leaderboard.insert(m_leaderboard.end(), rows.begin(), rows.end());
    };
    if (FakeFriendsInfo* const rivals = FakeFriendsInfo::Instance()) add(rivals->GetFakeFriendsScores());
    if (FriendRequestManager* const requests = FriendRequestManager::Instance())
        add(requests->GetRequestsScoresForLeaderboard());
    Sort();
}

// Whatever creates the list also sorts it.
void EventLeaderboard::Sort(bool sortByRank) {
    m_hasList = true;
    // The rows of a live event have no names. It pays the player the best place among equal scores, but
    // nothing before the first point.
    const auto tieBreak = [](const EventLeaderboardScore& row) {
        if (row.EntryType != LeaderboardEntryType::Player) return 0;
        return row.m_score > 0 ? -1 : 1;
    };
    std::ranges::stable_sort(m_leaderboard, [&](const auto& a, const auto& b) {
        if (sortByRank && a.m_rank != b.m_rank) return a.m_rank > b.m_rank;
        if (a.m_score != b.m_score) return a.m_score > b.m_score;
        return a.m_name != b.m_name ? a.m_name < b.m_name : tieBreak(a) < tieBreak(b);
    });
}

// --- Changing rows ---

EventLeaderboard::Scores::iterator EventLeaderboard::Find(int64_t playerId) {
    return std::ranges::find(m_leaderboard, playerId, &EventLeaderboardScore::m_playerId);
}
EventLeaderboard::Scores::const_iterator EventLeaderboard::Find(int64_t playerId) const {
    return std::ranges::find(m_leaderboard, playerId, &EventLeaderboardScore::m_playerId);
}

void EventLeaderboard::UpdateScore(int64_t playerId, int64_t newScore, const std::string& playerName) {
    auto row = Find(playerId);
    if (row == m_leaderboard.end()) {
        EventLeaderboardEntry entry;
        entry.m_playerId = playerId;
        entry.m_name = playerName;
        m_leaderboard.emplace_back(entry);
        row = std::prev(m_leaderboard.end());
        row->m_score = newScore;
    }
    row->m_score = std::max(row->m_score, newScore);
    Sort();
}

void EventLeaderboard::UpdateEntryTypeAndStatus(int64_t playerId, LeaderboardEntryType type,
                                                RequestStatus status) {
    if (const auto row = Find(playerId); row != m_leaderboard.end())
        row->UpdateEntryTypeAndStatus(type, status);
    Sort();
}

void EventLeaderboard::UpdateRank(int64_t playerId, int32_t newRank) {
    if (const auto row = Find(playerId); row != m_leaderboard.end()) row->m_rank = newRank;
    Sort();
}

void EventLeaderboard::UpdatePlayerData(int64_t playerId, int64_t playerData1, int64_t playerData2) {
    if (const auto row = Find(playerId); row != m_leaderboard.end())
        row->UpdatePlayerData(playerData1, playerData2);
}

void EventLeaderboard::RemoveEntry(int32_t index) {
    if (At(index)) m_leaderboard.erase(m_leaderboard.begin() + index);
}

void EventLeaderboard::RemoveRequest(int32_t index) {
    if (At(index)) m_leaderboard[index].RemoveRequest();
}

// --- Reading rows ---

const EventLeaderboardScore* EventLeaderboard::At(int32_t index) const {
    return index >= 0 && index < GetNumEntries() ? &m_leaderboard[index] : nullptr;
}

int32_t EventLeaderboard::GetRanking(int64_t playerId) const {
    const auto row = Find(playerId);
    return row == m_leaderboard.end() ? 0 : static_cast<int32_t>(row - m_leaderboard.begin()) + 1;
}

int64_t EventLeaderboard::GetUserScore(int32_t index) const { return At(index) ? At(index)->m_score : -1; }
int64_t EventLeaderboard::GetPlayerId(int32_t index) const { return At(index) ? At(index)->m_playerId : -1; }
int32_t EventLeaderboard::GetUserRank(int32_t index) const { return At(index) ? At(index)->m_rank : -1; }

int32_t EventLeaderboard::GetUserXP(int32_t index) const { return At(index) ? At(index)->GetXPLevel() : -1; }
bool EventLeaderboard::IsUserVip(int32_t index) const { return At(index) && At(index)->Vip(); }
CharacterDefines::Type EventLeaderboard::GetCharacter(int32_t index, int32_t slot) const {
    return At(index) ? At(index)->GetCharacter(slot) : CharacterDefines::Type::None;
}
int32_t EventLeaderboard::GetSprite(int32_t index, int32_t slot) const {
    return At(index) ? At(index)->GetSprite(slot) : -1;
}
int32_t EventLeaderboard::GetSpriteLevel(int32_t index, int32_t slot) const {
    return At(index) ? At(index)->GetSpriteLevel(slot) : -1;
}

std::string EventLeaderboard::GetUserName(int32_t index) const {
    const EventLeaderboardScore* const row = At(index);
    if (!row) return {};
    if (row->m_playerId == ServerDispatch::SafeLocalPlayerID())
        return PQLanguage::GetText(LanguageStringIdentifier::LABEL_YOUR_SCORE);
    if (const ServerDispatchFriends* const friends = ServerDispatch::FriendsDispatch()) {
        if (std::string name = friends->GetFriendName(row->m_playerId); !name.empty()) return name;
    }
    if (row->m_name.empty() || row->m_name == "-")
        return ServerDispatchFriends::GetFakeNameFor(row->m_playerId);
    const auto known =
        std::ranges::find(ChianNames, row->m_name, &std::pair<std::string_view, std::string_view>::first);
    return std::string(known == std::end(ChianNames) ? row->m_name : known->second);
}

std::shared_ptr<Picture> EventLeaderboard::GetUserImage(int32_t index) const {
    const ServerDispatchFriends* const friends = ServerDispatch::FriendsDispatch();
    return At(index) && friends ? friends->GetActiveFriendsPicture(At(index)->m_playerId) : nullptr;
}

EventLeaderboard::LeaderboardEntryType EventLeaderboard::GetEntryType(int32_t index) const {
    return At(index) ? At(index)->EntryType : LeaderboardEntryType::Player;
}

std::optional<EventLeaderboard::RequestStatus> EventLeaderboard::GetEntryRequestStatus(int32_t index) const {
    if (!At(index) || At(index)->EntryType != LeaderboardEntryType::Request) return {};
    return At(index)->Status;
}

EventLeaderboard::Scores EventLeaderboard::GetLeaderboardScoresAboveId(int64_t playerId) const {
    const auto row = Find(playerId);
    return row == m_leaderboard.end() ? Scores() : Scores(m_leaderboard.begin(), row);
}

EventLeaderboard::Scores EventLeaderboard::GetLeaderboardScoresBelowId(int64_t playerId) const {
    const auto row = Find(playerId);
    return row == m_leaderboard.end() ? Scores() : Scores(std::next(row), m_leaderboard.end());
}

int32_t EventLeaderboard::GetNextLeaderboardScoreAboveScoreIndex(int64_t score) const {
    const auto firstLower =
        std::ranges::find_if(m_leaderboard, [score](const auto& row) { return row.m_score < score; });
    return static_cast<int32_t>(firstLower - m_leaderboard.begin()) - 1;
}

// --- Saving ---

void EventLeaderboard::OnPropertyStoreSave(const EventLeaderboard& leaderboard, PQPropertyList& propertyList,
                                           std::string_view prefix) {
    propertyList.AddProperty(Format("{0}Event_LeaderboardSize", prefix), leaderboard.GetNumEntries());
    for (int32_t i = 0; i < leaderboard.GetNumEntries(); ++i) {
        const EventLeaderboardScore& row = leaderboard.m_leaderboard[i];
        const auto add = [&](std::string_view field, const auto& value) {
            propertyList.AddProperty(KeyOf(prefix, field, i), value);
        };
        add("PlayerId", row.m_playerId);
        add("Name", row.m_name);
        add("Score", row.m_score);
        add("Rank", row.m_rank);
        add("PlayerData1", row.m_playerData.m_playerData1);
        add("PlayerData2", row.m_playerData.m_playerData2);
        add("EntryType", static_cast<int32_t>(row.EntryType));
        add("RequestStatus", static_cast<int32_t>(row.Status));
    }
    if (leaderboard.GetNumEntries() > 0)
        propertyList.AddProperty(Format("{0}Event_LeaderboardRankUp", prefix), leaderboard.m_promotionRank);
}

EventLeaderboard EventLeaderboard::OnPropertyStoreLoad(const PQPropertyList& propertyList,
                                                       std::string_view prefix) {
    EventLeaderboard leaderboard;
    const int32_t count = propertyList.AsInt(Format("{0}Event_LeaderboardSize", prefix));
    for (int32_t i = 0; i < count; ++i) {
        if (!propertyList.PropertyValid(KeyOf(prefix, "PlayerId", i))) break; // the count is damaged
        const auto number = [&](std::string_view field, int64_t missing = 0) {
            return propertyList.AsLong(KeyOf(prefix, field, i), missing);
        };
        const int64_t score = LimitScore(number("Score"));
        auto row = leaderboard.Find(number("PlayerId"));
        if (row == leaderboard.m_leaderboard.end()) {
            row = leaderboard.m_leaderboard.emplace(row);
            row->m_playerId = number("PlayerId");
            row->m_name = propertyList.AsString(KeyOf(prefix, "Name", i));
            row->m_score = score;
        }
        row->m_score = std::max(row->m_score, score);
        row->m_rank = static_cast<int32_t>(number("Rank"));
        constexpr auto friendType = static_cast<int64_t>(LeaderboardEntryType::Friend);
        row->EntryType = static_cast<LeaderboardEntryType>(number("EntryType", friendType));
        row->Status = static_cast<RequestStatus>(number("RequestStatus"));
        if (row->EntryType <= LeaderboardEntryType::Friend)
            row->UpdatePlayerData(number("PlayerData1"), number("PlayerData2"));
    }
    if (leaderboard.GetNumEntries() > 0) leaderboard.Sort();
    leaderboard.m_promotionRank =
        propertyList.AsInt(Format("{0}Event_LeaderboardRankUp", prefix), leaderboard.m_promotionRank);
    return leaderboard;
}

} // namespace Zephrun
