/*
 * Counts down the points to the next score above the player's, as a small state machine that
 * OnFrame steps. While nobody is shown, it looks for a rival; ChangeScore then picks one, waits,
 * fills the labels and fires the open trigger. When the gap turns negative, OnFrame fires the
 * close trigger and pauses until the closing animation calls FinishedClosing, which starts the
 * next change. m_changingScore blocks OnFrame during both phases. The rival is remembered by
 * player id, because its row can move.
 */
#include "screens/hud/NextScoreHud.h"

#include "content/scoring/Scoring.h"
#include "platform/animation/Animator.h"
#include "platform/interface/Image.h"
#include "platform/interface/Text.h"
#include "platform/text/Format.h"
#include "platform/text/Unicode.h"
#include "screens/leaderboards/LeaderboardController.h"
#include "store/events/EventLeaderboard.h"

namespace Zephrun {

DESCRIBE(NextScoreHud, Component, ShowFriendName, m_hudAnimator, m_friendImage, m_friendScore,
         m_friendScoreBoundary, m_friendName, m_friendNameMaxLength, m_waitingTimeBetweenScores,
         m_aproachingScores)
DESCRIBE(NextScoreHudAnimHelper, Component, FinishedClosing, m_nextScoreHud)

namespace {

constexpr int32_t OpenTrigger = Animator::Hash("open");
constexpr int32_t CloseTrigger = Animator::Hash("close");
constexpr int32_t BoundaryTrigger = Animator::Hash("boundary");

void ShowNumber(const Ref<Text>& label, int64_t value) {
    if (label) label->text = ToText(value, ",");
}

void SetTrigger(const Ref<Animator>& animator, int32_t trigger) {
    if (animator) animator->SetTrigger(trigger);
}

} // namespace

void NextScoreHud::OnEnable() {
    // A routine left waiting from before would finish with an old rival, and a closing animation
    // that was cut off would leave m_changingScore set and block OnFrame for good.
    StopRoutines();
    m_aproachingScoreIndex = -1;
    m_currentShownScoreIndex = -1;
    m_changingScore = false;
}

void NextScoreHud::OnFrame() {
    if (m_changingScore) return;
    if (m_currentShownScoreIndex < 0) {
        // The leaderboard may arrive or change during the run.
        if (GetNextScoreToBeatIndex() >= 0) BeginChange();
        return;
    }
    const EventLeaderboard* const leaderboard = Leaderboard();
    if (leaderboard) FindShownRival(*leaderboard);
    const int64_t gap =
        leaderboard ? leaderboard->GetUserScore(m_currentShownScoreIndex) - CurrentScore() : -1;
    // A tie keeps the rival on screen: against 500 points, a score of 500 shows 0 and 501 starts
    // the closing. A missing leaderboard gives -1 and closes too.
    if (gap < 0) {
        m_changingScore = true;
        ShowNumber(m_friendScore, 0);
        return SetTrigger(m_hudAnimator, CloseTrigger);
    }
    ShowNumber(m_friendScore, gap);
    // At most one boundary is announced per frame. With 1000, 500 and 100, index 0 and a sudden
    // gap of 400, this frame announces 1000 and the next one 500, while 100 waits.
    if (m_aproachingScoreIndex < 0 || m_aproachingScoreIndex >= std::ssize(m_aproachingScores)) return;
    const int64_t boundary = m_aproachingScores[m_aproachingScoreIndex];
    if (gap >= boundary) return;
    ShowNumber(m_friendScoreBoundary, boundary);
    SetTrigger(m_hudAnimator, BoundaryTrigger);
    ++m_aproachingScoreIndex;
}

void NextScoreHud::FinishedClosing() {
    // A late clip event after the HUD was enabled again finds the flag cleared and starts nothing.
    if (m_changingScore) BeginChange();
}

void NextScoreHud::BeginChange() {
    m_changingScore = true;
    StartRoutine(ChangeScore());
}

Routine NextScoreHud::ChangeScore() {
    m_currentShownScoreIndex = GetNextScoreToBeatIndex();
    if (m_currentShownScoreIndex < 0) {
        // Lets OnFrame search again, since a rival may still appear.
        m_changingScore = false;
        co_return;
    }
    m_shownPlayerId = Leaderboard()->GetPlayerId(m_currentShownScoreIndex);
    if (m_friendImage) {
        m_friendImage->sprite = Leaderboard()->GetUserImage(m_currentShownScoreIndex);
        m_friendImage->SetEnabled(m_friendImage->sprite != nullptr);
    }
    co_await Seconds(m_waitingTimeBetweenScores);

    m_changingScore = false;
    const EventLeaderboard* const leaderboard = Leaderboard();
    if (leaderboard) FindShownRival(*leaderboard);
    if (!leaderboard || m_currentShownScoreIndex < 0) co_return; // the next frame looks for another rival
    ShowName(*leaderboard);
    const int64_t gap = leaderboard->GetUserScore(m_currentShownScoreIndex) - CurrentScore();
    // The player keeps scoring during the wait, so the gap may already be negative. The label then
    // shows 0, and the next frame closes the panel.
    ShowNumber(m_friendScore, std::max<int64_t>(gap, 0));
    m_aproachingScoreIndex = GetStartingIndexForNextScore(gap);
    SetTrigger(m_hudAnimator, OpenTrigger);
}

void NextScoreHud::FindShownRival(const EventLeaderboard& leaderboard) {
    // The ranking minus 1 is the row: ranking 3 gives index 2.
    if (leaderboard.GetPlayerId(m_currentShownScoreIndex) != m_shownPlayerId)
        m_currentShownScoreIndex = leaderboard.GetRanking(m_shownPlayerId) - 1;
}

void NextScoreHud::ShowName(const EventLeaderboard& leaderboard) {
    if (!m_friendName) return;
    m_showFriendName = leaderboard.GetEntryType(m_currentShownScoreIndex) !=
                       EventLeaderboard::LeaderboardEntryType::FakeFriend;
    if (!m_showFriendName) return;
    const std::string name = leaderboard.GetUserName(m_currentShownScoreIndex);
    // The limit counts UTF-16 units, and the ellipsis comes on top. With a limit of 10, a name of
    // 12 units keeps 10, or 9 if the tenth is the first half of a surrogate pair.
    const std::u16string units = ToUtf16(name);
    auto length = static_cast<std::size_t>(m_friendNameMaxLength);
    if (units.size() <= length) {
        m_friendName->text = name;
        return;
    }
    const bool cutsPair = length > 0 && units[length - 1] >= 0xD800 && units[length - 1] < 0xDC00;
    if (cutsPair) --length; // half an emoji is no character
    m_friendName->text = FromUtf16(units.substr(0, length)) + "…";
}

const EventLeaderboard* NextScoreHud::Leaderboard() {
    const LeaderboardController* const controller = LeaderboardController::Instance();
    return controller ? controller->ScoreLeaderboard().get() : nullptr;
}

int64_t NextScoreHud::CurrentScore() {
    const Scoring* const scoring = Scoring::Instance();
    return scoring ? scoring->GetTotalScore() : 0;
}

int32_t NextScoreHud::GetNextScoreToBeatIndex() {
    const EventLeaderboard* const leaderboard = Leaderboard();
    return leaderboard ? leaderboard->GetNextLeaderboardScoreAboveScoreIndex(CurrentScore()) : -1;
}

int32_t NextScoreHud::GetStartingIndexForNextScore(int64_t scoreDifference) const {
    const auto isLarger = [=](int64_t boundary) { return boundary > scoreDifference; };
    // Searches from the end for the last boundary above the gap and returns the index after it, so
    // that boundaries already undercut are skipped. With 1000, 500, 100 and a gap of 300, it stops
    // at 500 and returns 2. If all are larger, the result is the list's size and nothing is
    // announced.
    const auto last = std::find_if(m_aproachingScores.rbegin(), m_aproachingScores.rend(), isLarger);
    return static_cast<int32_t>(m_aproachingScores.rend() - last);
}

void NextScoreHudAnimHelper::FinishedClosing() {
    if (m_nextScoreHud) m_nextScoreHud->FinishedClosing();
}

} // namespace Zephrun
