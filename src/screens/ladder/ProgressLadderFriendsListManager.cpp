#include "screens/ladder/ProgressLadderFriendsListManager.h"

#include "core/events/PQEventDispatch.h"
#include "core/log/PQOutput.h"
#include "core/save/PQPropertyList.h"
#include "platform/interface/Rectangle.h"
#include "platform/text/Format.h"
#include "profile/PlayerState.h"
#include "screens/ladder/ProgressLadder.h"
#include "screens/ladder/ProgressLadderDisplayItem.h"
#include "screens/ladder/ProgressLadderFriendItem.h"
#include "screens/leaderboards/LeaderboardController.h"
#include "server/ServerDispatch.h"

namespace Zephrun {

DESCRIBE(ProgressLadderFriendsListManager, MonoSingleton<ProgressLadderFriendsListManager>,
         Event_OnPropertyStoreLoad, Event_FriendLeaderboardResponse, m_maxFriendsPerLevel,
         m_friendListItemPrefab, m_playerItemPrefab)

namespace {

int32_t ShownXp() {
    const PlayerState* const profile = PlayerState::Instance();
    return profile ? profile->ProgressLadderAnimatedXPAmount : 0;
}

void DestroyMarker(const Ref<ProgressLadderFriendItem>& marker) {
    if (marker) Object::Destroy(&marker->Owner());
}

} // namespace

void ProgressLadderFriendsListManager::OnCreate() {
    MonoSingleton::OnCreate();
    PQEventDispatch::RegisterInterest(EventNames::OnPropertyStoreLoad, this);
    PQEventDispatch::RegisterInterest(EventNames::FriendLeaderboardResponse, this);
}

void ProgressLadderFriendsListManager::Event_OnPropertyStoreLoad(PQPropertyList& propertyList) {
    m_scoreLeaderboard = EventLeaderboard::OnPropertyStoreLoad(
        propertyList, LeaderboardController::SaveProperty_LeaderboardsMenu_Leaderboard);
}

void ProgressLadderFriendsListManager::Event_FriendLeaderboardResponse(
    const GetFriendLeaderboardResponse* response) {
    if (!response) return;
    m_scoreLeaderboard.CreateFromFriendLeaderboardResponse(response);
    PopulateFriendsList();
}

void ProgressLadderFriendsListManager::PopulateFriendsList() {
    if (!m_progressLadder) return;
    PlaceFriends();
    PlacePlayer(); // last, so that no friend at the same XP covers the player
}

void ProgressLadderFriendsListManager::UpdateFriendsList() {
    ProgressLadderFriendsListManager* const manager = Instance();
    if (!manager || !manager->m_myself) return;
    manager->m_myself->SetXP(ShownXp());
    manager->Place(*manager->m_myself);
}

void ProgressLadderFriendsListManager::DevPrintValues() const {
    std::string text = "Here's the leaderboard as loaded from the savegame:";
    for (int32_t i = 0; i < m_scoreLeaderboard.GetNumEntries(); ++i)
        text += Format("\n{0}: {1} XP", m_scoreLeaderboard.GetPlayerId(i), m_scoreLeaderboard.GetUserXP(i));
    PQOutput::LogError(text);
}

void ProgressLadderFriendsListManager::PlacePlayer() {
    const int32_t rank = m_scoreLeaderboard.GetRanking(ServerDispatch::SafeLocalPlayerID());
    if (rank == 0) return;
    DestroyMarker(m_myself);
    m_myself = MakeMarker(m_playerItemPrefab, ShownXp(), rank - 1);
}

void ProgressLadderFriendsListManager::PlaceFriends() {
    for (const auto& marker : m_friendsList) DestroyMarker(marker);
    m_friendsList.clear();
    m_friendsPerLevel.clear();
    const int64_t player = ServerDispatch::SafeLocalPlayerID();
    for (int32_t i = 0; i < m_scoreLeaderboard.GetNumEntries(); ++i) {
        if (m_scoreLeaderboard.GetPlayerId(i) == player) continue;
        const int32_t xp = m_scoreLeaderboard.GetUserXP(i);
        int32_t level = 0;
        if (!m_progressLadder->GetDisplayItemForXP(xp, level) || !TakePlaceOnLevel(level)) continue;
        if (ProgressLadderFriendItem* const marker = MakeMarker(m_friendListItemPrefab, xp, i))
            m_friendsList.push_back(marker);
    }
}

bool ProgressLadderFriendsListManager::TakePlaceOnLevel(int32_t level) {
    auto known = std::ranges::find(m_friendsPerLevel, level, &FriendsPerLevel::m_levelNumber);
    if (known == m_friendsPerLevel.end()) known = m_friendsPerLevel.insert(known, {level, 0});
    if (known->m_friendsCount > 0 && known->m_friendsCount >= m_maxFriendsPerLevel) return false;
    ++known->m_friendsCount;
    return true;
}

ProgressLadderFriendItem* ProgressLadderFriendsListManager::MakeMarker(const Ref<Object>& prefab, int32_t xp,
                                                                       int32_t boardIndex) {
    if (!prefab) return nullptr;
    Object& object = prefab->Copy(&m_progressLadder->Owner());
    auto* const marker = object.Get<ProgressLadderFriendItem>();
    if (marker) marker->SetXP(xp);
    if (!marker || !Place(*marker)) {
        Object::Destroy(&object);
        return nullptr;
    }
    marker->SetUserLabel(m_scoreLeaderboard.GetUserName(boardIndex));
    marker->SetUserImage(m_scoreLeaderboard.GetUserImage(boardIndex));
    object.SetActive(true);
    return marker;
}

// A marker is a child of the row above its own, which is drawn later, so that no card covers it.
bool ProgressLadderFriendsListManager::Place(ProgressLadderFriendItem& marker) const {
    if (!m_progressLadder) return false;
    int32_t level = 0;
    const ProgressLadderDisplayItem* const row = m_progressLadder->GetDisplayItemForXP(marker.XP(), level);
    const ProgressLadderDisplayItem* const above = m_progressLadder->GetDisplayItemForLevel(level + 1);
    if (!row || !above || !above->GetFriendsContainer()) return false;
    // The containers' origins are in the middle of their rows.
    const float distance = (row->RectTranform()->Size().y + above->RectTranform()->Size().y) / 2;
    marker.ChangeParent(above->GetFriendsContainer());
    marker.SetPositionRelativeToParent(row->GetPositionOnDisplayItemForXP(marker.XP()) -
                                       glm::vec3(0, distance, 0));
    return true;
}

} // namespace Zephrun
