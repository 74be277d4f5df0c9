/*
 * Fills the panel from the last active event when it is enabled; later frames refresh only the
 * time. A ranking event gets three rank rows and a row for the next reward, any other event gets
 * prize boxes. The rank rows follow the stored leaderboard if it already covers the player's
 * score, and otherwise a projection with the new score in it. With no event the panel stays as it
 * is.
 */
#include "ui/pause/PauseScreenEventInfo.h"

#include "platform/interface/Text.h"
#include "screens/events/EventPrizebox.h"
#include "screens/events/EventProgress.h"
#include "screens/events/RankingEventEntryPicker.h"
#include "store/events/EventsController.h"
#include "ui/widgets/OptionalParts.h"

namespace Zephrun {

DESCRIBE(PauseScreenEventInfo, Component, m_label, m_timeLeft, m_progress, m_ranking, m_rankingInfoText,
         m_currentProgressPrizeBox, m_nextProgressPrizeBox, m_nextRewardPlayerRankingEntry,
         m_promotionDivider, m_playerAboveRankingEntry, m_playerRankingEntry, m_playerBelowRankingEntry)

namespace {

// Goes to FakeEntry where the other rows pass an index into the leaderboard. Those start at 0, so
// -1 names no stored row.
constexpr int32_t playersOwnRow = -1;

void ShowBox(const Ref<EventPrizebox>& box, bool isShown, int32_t prize) {
    if (!box) return;
    box->Owner().SetActive(isShown);
    // A hidden box gets no prize, because its index can be -1 or one past the last.
    if (isShown) box->SetPrize(prize);
}

// `place` is the stored row's place from 1. A place outside the leaderboard hides the row.
void ShowRow(const Ref<RankingEventEntryPicker>& row, const std::shared_ptr<Event>& event, int32_t place,
             int32_t rank) {
    if (!row) return;
    const bool isListed = place >= 1 && place <= event->GetNumEntriesInLeaderboard();
    row->Owner().SetActive(isListed);
    if (isListed) row->FakeEntry(event, rank, place - 1);
}

} // namespace

void PauseScreenEventInfo::OnEnable() {
    Component::OnEnable();
    const std::shared_ptr<Event> event = EventsController::LastActiveEvent();
    if (!event) return;
    SetPartText(m_label, event->Title());
    SetPartText(m_timeLeft, event->TimeStatus());
    const bool isRanking = event->EventClassification() == EventDefinition::Classification::Ranking;
    ShowPart(m_progress, !isRanking);
    ShowPart(m_ranking, isRanking);
    if (isRanking) {
        SetPartText(m_rankingInfoText, event->Info());
        ShowRanks(event);
    } else {
        ShowPrizes(*event);
    }
}

// The event goes on while the game is paused.
void PauseScreenEventInfo::OnFrame() {
    const std::shared_ptr<Event> event = EventsController::LastActiveEvent();
    if (event) SetPartText(m_timeLeft, event->TimeStatus());
}

void PauseScreenEventInfo::ShowPrizes(const Event& event) const {
    // Becomes the index of the first reward not yet awarded. With 2 of 5 awarded it is 2, so the
    // next box shows prize 2 and the current box prize 1. At 0 the current box is hidden, at 5 the
    // next one.
    int32_t next = 0;
    while (event.IsProgressRewardAwarded(next)) ++next;
    ShowBox(m_nextProgressPrizeBox, next < event.GetNumProgressRewards(), next);
    ShowBox(m_currentProgressPrizeBox, next > 0, next - 1);
    if (auto* const bar = m_progress ? m_progress->GetInSubtree<EventProgress>() : nullptr) bar->Refresh();
}

// --- The ranks ---

void PauseScreenEventInfo::ShowRanks(const std::shared_ptr<Event>& event) const {
    int32_t rank = 0, players = 0;
    event->LocalPlayerRanking(rank, players);
    const int64_t score = event->Progress();
    // The leaderboard does not know this run yet.
    if (rank < 1 || event->GetUserScore(rank - 1) < score) {
        // Reached when the player has no stored rank, which is a rank below 1, or has passed the
        // stored score.
        const int32_t projected = event->EstimateRank(score);
        ShowProjectedRanks(event, projected, rank, players);
        rank = projected;
    } else {
        ShowStoredRanks(event, rank, players);
    }
    ShowNextReward(event, rank);
}

void PauseScreenEventInfo::ShowStoredRanks(const std::shared_ptr<Event>& event, int32_t rank,
                                           int32_t players) const {
    const int32_t first = rank == 1 ? 1 : rank < players - 1 ? rank - 1 : rank - 2;
    // Here a row's place and rank are the same number. ShowRow hides what lies outside: with two
    // entries, rank 1 asks for places 1 to 3 and rank 2 for 0 to 2.
    ShowRow(m_playerAboveRankingEntry, event, first, first);
    ShowRow(m_playerRankingEntry, event, first + 1, first + 1);
    ShowRow(m_playerBelowRankingEntry, event, first + 2, first + 2);
}

void PauseScreenEventInfo::ShowProjectedRanks(const std::shared_ptr<Event>& event, int32_t rank,
                                              int32_t storedRank, int32_t players) const {
    // A player without a stored row makes the list one longer.
    const int32_t last = storedRank < 1 ? players + 1 : players;
    // Keeps the player in the middle except at the ends: with 10 as the last rank, rank 1 starts
    // at 1, rank 5 at 4 and rank 10 at 8.
    const int32_t first = rank == 1 ? 1 : rank < last ? rank - 1 : rank - 2;
    int32_t shown = first;
    for (const auto* row : {&m_playerAboveRankingEntry, &m_playerRankingEntry, &m_playerBelowRankingEntry}) {
        if (shown == rank) {
            if (*row) {
                (*row)->Owner().SetActive(true);
                (*row)->FakeEntry(event, rank, playersOwnRow);
            }
        } else {
            // The players below the new rank move down, and the player's old row disappears.
            int32_t place = shown < rank ? shown : shown - 1;
            // From stored rank 2 to new rank 1, the second row takes place 1. The third would take
            // place 2, which is the player's old row, so it moves on to place 3.
            if (storedRank >= 1 && shown > rank && place >= storedRank) ++place;
            ShowRow(*row, event, place, shown);
        }
        ++shown;
    }
}

void PauseScreenEventInfo::ShowNextReward(const std::shared_ptr<Event>& event, int32_t rank) const {
    const bool isShown = rank >= 3;
    ShowPart(m_promotionDivider, isShown);
    if (!m_nextRewardPlayerRankingEntry) return;
    m_nextRewardPlayerRankingEntry->Owner().SetActive(isShown);
    if (!isShown) return;
    // The index before the player's own reward is the next better one. The threshold counts from 1
    // and the entry from 0, so a threshold of 10 gives entry 9.
    const EventReward* const better = event->GetRankingReward(event->CalcRewardIndexFromRank(rank - 1) - 1);
    m_nextRewardPlayerRankingEntry->setup(event, better ? better->Threshold() - 1 : 0);
}

} // namespace Zephrun
