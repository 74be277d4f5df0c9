#include "store/events/Event.h"
#include "platform/drawing/pictures/Picture.h"
#include "server/ServerDispatch.h"
#include "store/events/EventLeaderboard.h"

#include <cmath>

namespace Zephrun {

// --- Reward tiers ---

const EventReward* Event::GetProgressReward(int32_t index) const {
    return index >= 0 && index < GetNumProgressRewards() ? &m_definition->ProgressRewards()[index] : nullptr;
}

const EventReward* Event::GetRankingReward(int32_t index) const {
    return index >= 0 && index < GetNumRankingRewards() ? &m_definition->RankingRewards()[index] : nullptr;
}

int32_t Event::GetNumProgressRewardsCompleted() const {
    const int64_t estimate = ProgressEstimate();
    if (estimate == 0) return 0;
    const EventRewards& tiers = m_definition->ProgressRewards();
    const auto next = std::ranges::upper_bound(tiers, estimate, {}, &EventReward::Threshold);
    return static_cast<int32_t>(next - tiers.begin());
}

bool Event::AllProgressRewardsCompleted() const {
    return IsProgressRewardAwarded(GetNumProgressRewards() - 1);
}

bool Event::IsProgressRewardAwarded(int32_t index) const {
    const EventReward* const reward = GetProgressReward(index);
    return reward && ProgressEstimate() >= reward->Threshold();
}

bool Event::IsRankingRewardAwarded(int32_t index) const {
    const EventReward* const reward = GetRankingReward(index);
    return reward && ProgressEstimate() >= reward->Threshold();
}

bool Event::IsRankingPlaceRewarded(int32_t rank) const {
    const EventRewards& tiers = m_definition->RankingRewards();
    return !tiers.empty() && tiers.back().Threshold() >= rank;
}

int32_t Event::CalcRewardIndexFromRank(int32_t rank) const {
    const EventRewards& tiers = m_definition->RankingRewards();
    if (tiers.empty()) return -1;
    const auto tier = std::ranges::upper_bound(tiers, rank, {}, &EventReward::Threshold);
    return static_cast<int32_t>(tier - tiers.begin());
}

int32_t Event::CalcNumRanksForRewardIndex(int32_t rewardIndex) const {
    if (EventClassification() == Classification::Global) return 1;
    const EventReward* const tier = GetRankingReward(rewardIndex);
    if (!tier) return 0;
    const EventReward* const better = GetRankingReward(rewardIndex - 1);
    return tier->Threshold() - (better ? better->Threshold() : 0);
}

void Event::TopPrize(std::string& productId, int32_t& quantity) const {
    const EventReward* reward = GetProgressReward(GetNumProgressRewards() - 1);
    if (!reward) reward = GetRankingReward(0);
    (reward ? *reward : EventReward()).GetTopPrize(productId, quantity);
}

// --- The leaderboard ---

void Event::SetLeaderboard(const std::optional<std::vector<EventLeaderboardEntry>>& entries,
                           int32_t rankUpThreshold, bool eventClosed) {
    const int64_t knownScore = eventClosed ? 0 : GetLocalPlayerScore();
    if (!entries || entries->empty()) {
        m_leaderboard = nullptr;
        return;
    }
    m_leaderboard = std::make_shared<EventLeaderboard>();
    m_leaderboard->CreateFromServerData(*entries, rankUpThreshold);
    if (!eventClosed) m_leaderboard->UpdateScore(ServerDispatch::SafeLocalPlayerID(), knownScore, {});
}

int64_t Event::GetLocalPlayerScore() const {
    if (!m_leaderboard) return 0;
    const int32_t position = m_leaderboard->GetRanking(ServerDispatch::SafeLocalPlayerID());
    return position > 0 ? m_leaderboard->GetUserScore(position - 1) : 0;
}

int32_t Event::GetNumEntriesInLeaderboard() const {
    if (EventClassification() == Classification::Global) return m_segments ? m_segments->GetNumEntries() : 0;
    return m_leaderboard ? m_leaderboard->GetNumEntries() : 0;
}

void Event::LocalPlayerRanking(int32_t& position, int32_t& total) const {
    total = GetNumEntriesInLeaderboard();
    if (EventClassification() == Classification::Global)
        position = m_segments ? m_segments->CalcSegment(BandScore()) + 1 : 0;
    else
        position = m_leaderboard ? m_leaderboard->GetRanking(ServerDispatch::SafeLocalPlayerID()) : 0;
}

void Event::StoreLeaderboardPosition() {
    if (m_leaderboard)
        m_currentLeaderboardPosition = m_leaderboard->GetRanking(ServerDispatch::SafeLocalPlayerID());
}

int32_t Event::RankingChange() const {
    if (!m_leaderboard) return 0;
    const int32_t position = m_leaderboard->GetRanking(ServerDispatch::SafeLocalPlayerID());
    if (m_currentLeaderboardPosition == 0) return position > 0 ? 1 : 0; // newly ranked
    return m_currentLeaderboardPosition - position;
}

int32_t Event::GetPromotionRank() const { return m_leaderboard ? m_leaderboard->GetPromotionRank() : 0; }

std::string Event::GetUserName(int32_t index) const {
    return m_leaderboard ? m_leaderboard->GetUserName(index) : std::string();
}

std::shared_ptr<Picture> Event::GetUserImage(int32_t index) const {
    return m_leaderboard ? m_leaderboard->GetUserImage(index) : nullptr;
}

int64_t Event::GetUserScore(int32_t index) const {
    return m_leaderboard ? m_leaderboard->GetUserScore(index) : -1;
}

int64_t Event::GetPlayerId(int32_t index) const {
    return m_leaderboard ? m_leaderboard->GetPlayerId(index) : -1;
}

int32_t Event::EstimateRank(int64_t score) const {
    int32_t rank = 1;
    while (m_leaderboard && rank <= m_leaderboard->GetNumEntries() && GetUserScore(rank - 1) > score) ++rank;
    return rank;
}

// --- The bands of a global event ---

void Event::SetSegments(const std::optional<std::vector<EventSegmentEntry>>& segments) {
    m_segments.reset();
    if (segments && !segments->empty()) m_segments = EventSegments::CreateFromServerData(*segments);
}

bool Event::IsPlayerSegment(int32_t segmentIndex) const {
    return m_segments && m_segments->CalcSegment(BandScore()) == segmentIndex;
}

float Event::GetSegmentPercentage(int32_t segmentIndex) const {
    return m_segments ? m_segments->GetPercentage(segmentIndex) : 0;
}

double Event::CalcPlayerGlobalPercentage() const {
    return m_segments ? m_segments->CalcPercentage(BandScore()) : 100;
}

int32_t Event::PlayerGlobalPercentage() const {
    return static_cast<int32_t>(std::ceil(CalcPlayerGlobalPercentage()));
}

} // namespace Zephrun
