/*
 * Remembers one row of a ranking and redraws it in every frame through one of four layouts. The
 * setup overloads, FakeEntry and NewEntry all pass through ShowRow, which stores the row and
 * refreshes at once; OnFrame repeats the refresh while an event or a leaderboard is held. Each
 * refresh works out the rank, lets PickLayout activate the matching layout, and hands the same row
 * to the RankingEventEntry of that layout.
 */
#include "screens/events/RankingEventEntryPicker.h"

#include "screens/events/RankingEventEntry.h"
#include "store/events/Event.h"
#include "store/events/EventLeaderboard.h"
#include "ui/dialogs/FriendInfoDialog.h"
#include "ui/pages/PageIdentifiers.h"
#include "ui/stacks/DialogSystem.h"

namespace Zephrun {

DESCRIBE(RankingEventEntryPicker, Component, RefreshLayout, ShowPlayerInfo, LeaderboardIndex, m_normalLayout,
         m_promotionLayout, m_normalPlayerLayout, m_promotionPlayerLayout)

void RankingEventEntryPicker::setup(std::shared_ptr<Event> rankingEvent, int32_t index) {
    ShowRow(std::move(rankingEvent), nullptr, index, -1);
}
void RankingEventEntryPicker::setup(std::shared_ptr<EventLeaderboard> leaderboard, int32_t index) {
    ShowRow(nullptr, std::move(leaderboard), index, -1);
}
void RankingEventEntryPicker::FakeEntry(std::shared_ptr<Event> rankingEvent, int32_t rank, int32_t realRank) {
    // The order changes here: realRank is passed as the index of the row, and rank as the fake
    // rank shown in its place.
    ShowRow(std::move(rankingEvent), nullptr, realRank, rank);
}

void RankingEventEntryPicker::NewEntry(std::shared_ptr<Event> rankingEvent, int32_t index) {
    setup(std::move(rankingEvent), index);
    // The row is set up first, because that picks the layout to hide. The next RefreshLayout
    // activates the layout again, and from then on only the height of 0 keeps the row out of sight
    // until it is scaled up.
    Owner().SetLocalScale({1, 0, 1});
    if (m_activeLayout) m_activeLayout->SetActive(false);
}

void RankingEventEntryPicker::ShowRow(std::shared_ptr<Event> rankingEvent,
                                      std::shared_ptr<EventLeaderboard> leaderboard, int32_t index,
                                      int32_t fakeRank) {
    m_rankingEvent = std::move(rankingEvent);
    m_leaderboard = std::move(leaderboard);
    m_leaderboardIndex = index;
    m_fakeRank = fakeRank;
    // Makes the next refresh restart the rank change, since the same layout may have shown another
    // row before.
    m_isNewRow = true;
    RefreshLayout();
}

void RankingEventEntryPicker::OnFrame() {
    if (m_rankingEvent || m_leaderboard) RefreshLayout();
}

void RankingEventEntryPicker::RefreshLayout() {
    Event* const event = m_rankingEvent.get();
    if (!event && !m_leaderboard) return;
    // RankOfRow counts from 1 and PickLayout from 0. Rank 1 becomes 0, and a player without a rank
    // becomes -1, which is never a promotion in an event.
    PickLayout(RankingEventEntry::RankOfRow(event, m_leaderboardIndex, m_fakeRank) - 1,
               RankingEventEntry::IsPlayersRow(event, m_leaderboard.get(), m_leaderboardIndex));
    auto* const entry = m_activeLayout ? m_activeLayout->Get<RankingEventEntry>() : nullptr;
    if (!entry) return;
    // The flag is cleared only once an entry is found, so a row whose layout is missing keeps it
    // for a later refresh.
    if (std::exchange(m_isNewRow, false)) entry->RestartRankChange();
    entry->RefreshLayout(event, m_leaderboard.get(), m_leaderboardIndex, m_fakeRank);
}

void RankingEventEntryPicker::PickLayout(int32_t rank, bool isPlayer) {
    // Without a leaderboard there must be an event, which RefreshLayout has checked. With a
    // promotion rank of 3, the indices 0 to 2 are promoted and 3 is not.
    const bool isPromoted = m_leaderboard ? m_leaderboard->IsUserVip(rank)
                                          : rank >= 0 && rank < m_rankingEvent->GetPromotionRank();
    const Ref<Object>& choice = isPromoted ? (isPlayer ? m_promotionPlayerLayout : m_promotionLayout)
                                           : (isPlayer ? m_normalPlayerLayout : m_normalLayout);
    // The layouts are compared by object, so one object that is set in two fields stays active. If
    // the chosen layout is missing, the others are still hidden and the row shows nothing.
    for (const Ref<Object>* layout :
         {&m_normalLayout, &m_promotionLayout, &m_normalPlayerLayout, &m_promotionPlayerLayout}) {
        if (*layout) (*layout)->SetActive(*layout == choice);
    }
    m_activeLayout = choice;
}

void RankingEventEntryPicker::ShowPlayerInfo() {
    // The dialog is given its leaderboard and index before it is opened. A held event supplies its
    // own leaderboard.
    FriendInfoDialog::SetLeaderboardIndex(m_rankingEvent ? m_rankingEvent->GetLeaderboard() : m_leaderboard,
                                          m_leaderboardIndex);
    DialogSystem::Instance()->ShowPage(DialogPageIdentifier::friend_info);
}

} // namespace Zephrun
