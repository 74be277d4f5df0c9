#pragma once

#include "store/events/EventDefinition.h"
#include "store/events/EventSegments.h"

namespace platform {
class Picture;
}

namespace Zephrun {

class EventLeaderboard;
class PlayerStateWriter;

// One live event as the player experiences it: its definition, and the player's progress, rank and rewards in
// it. It counts the score of its own runs and reports it to the server.
//
// An event may leave the controller's list at any time, while a run, a page or a dialog still holds it.
class Event : public Entity, public std::enable_shared_from_this<Event> {
    REFLECTED
public:
    using Classification = EventDefinition::Classification;

    explicit Event(std::shared_ptr<EventDefinition> definition);

    const EventDefinition& Def() const { return *m_definition; }
    void UpdateDefinition(std::shared_ptr<EventDefinition> definition);
    int32_t EventId() const { return m_definition->EventId(); }
    Classification EventClassification() const { return m_definition->EventClassification(); }
    int32_t Cost() const { return m_definition->Cost(); } // tickets for each run

    // --- Times ---

    bool IsOpen() const { return m_definition->IsOpen(); }
    bool HasStarted() const { return IsOpen() && TimeUntilStart() <= TimeSpan(0); }
    // The end has passed, or the server has closed the event.
    bool HasExpired() const;
    // The event has expired, or the goal of a daily one is reached, and no run is in progress any more.
    bool HasFinished() const { return m_finished || m_definition->IsClosed(); }
    TimeSpan TimeRemaining() const; // negative after the end
    TimeSpan TimeUntilStart() const { return m_definition->TimeUntilStart(); }
    TimeSpan Duration() const { return m_definition->Duration(); }
    // Whether the player has reached the level that the event requires.
    bool IsEligible() const;

    // --- Texts and pictures ---

    const std::string& Title() const { return m_definition->Title(); }
    // The objective with the target filled in. Empty until the language tables are loaded.
    const std::string& Info() const;
    std::string Goal() const { return m_definition->Goal(); }
    // The countdown to the start or the end. The texts change once a second.
    const std::string& TimeStatus() const;
    // The seconds that they show. Pages set the texts only when this changes.
    int64_t CountdownSeconds() const;
    const std::string& TimeRemainingSimple() const;
    // The banner's picture, else that of the criterion, else null.
    std::shared_ptr<platform::Picture> Image() const;
    // The picture of the league in which the player entered a ranking event, or null.
    const std::shared_ptr<platform::Picture>& RankIcon() const { return m_rankImage; }
    void SetBannerImage(std::shared_ptr<platform::Picture> image) { m_bannerImage = std::move(image); }
    void SetRankImage(std::shared_ptr<platform::Picture> image) { m_rankImage = std::move(image); }

    // --- The run ---

    // Called every frame.
    void Update();
    // The player enters a run of this event.
    void Enrol();
    // From Enrol() to the end of the run.
    bool Enrolled() const { return m_enrolled; }
    // From Enrol() to the start of the run.
    bool IsRunLoading() const { return m_enrolled && !m_running; }
    int64_t RunScore() const;
    // Adds a run to the player's progress and reports it to the server.
    void ReportRun(PlayerStateWriter& writer, int64_t score, const PlayerSnapshot& team);
    bool HasScoreCriteria() const;
    // Ends the event on the device, after the current run at the latest. `expired` is false for an event
    // whose goal has been reached before its end.
    void ConcludeEvent(bool expired);
    // The server has closed the event.
    void CloseEvent();

    // --- Progress ---

    // The progress with the current run. In a global event it is that of all players.
    int64_t ProgressEstimate() const;
    int64_t Progress() const { return ProgressEstimate(); }
    int64_t Target() const { return m_definition->Target(); }
    float PercentageComplete() const; // at most 100
    // The sum or the best of the player's own runs, without the current one.
    int64_t PlayerProgress() const { return m_progress; }
    // Stores the server's count. During a run it never lowers the progress, and a run of a ranking event
    // ignores it, because that counts from zero.
    void SetProgress(int64_t progress);
    void SetGlobalProgress(int64_t progress, int64_t progressPerHour);
    // The server's league rank when the player first entered, or -1.
    int32_t RankAtStart() const { return m_rankAtStart; }

    // --- Rewards ---

    int32_t GetNumProgressRewards() const { return Count(m_definition->ProgressRewards()); }
    int32_t GetNumRankingRewards() const { return Count(m_definition->RankingRewards()); }
    // Return null for an invalid index.
    const EventReward* GetProgressReward(int32_t index) const;
    const EventReward* GetRankingReward(int32_t index) const;
    int32_t GetNumProgressRewardsCompleted() const;
    bool AllProgressRewardsCompleted() const;
    bool IsProgressRewardAwarded(int32_t index) const;
    bool IsRankingRewardAwarded(int32_t index) const;
    // Whether a rank, from 1, earns a reward.
    bool IsRankingPlaceRewarded(int32_t rank) const;
    // The tier that pays a rank, counted from 0. Returns -1 without ranking rewards, and the number of tiers
    // for an unpaid rank.
    int32_t CalcRewardIndexFromRank(int32_t rank) const;
    int32_t CalcNumRanksForRewardIndex(int32_t rewardIndex) const;
    // The best prize of the event.
    void TopPrize(std::string& productId, int32_t& quantity) const;
    // The product id of the last reward that the server sent.
    const std::string& LatestReward() const { return m_latestReward; }
    void SetLatestReward(std::string productId) { m_latestReward = std::move(productId); }

    // --- The leaderboard. Its getters return -1, null or an empty text for an invalid index. ---

    const std::shared_ptr<EventLeaderboard>& GetLeaderboard() const { return m_leaderboard; }
    // Whether the leaderboard lists players. That of a global event only has bands.
    bool HasRankedPlayers() const {
        return EventClassification() != Classification::Global && GetNumEntriesInLeaderboard() > 0;
    }
    // The player's latest score stays on the leaderboard of an open event until the server knows it.
    void SetLeaderboard(const std::optional<std::vector<EventLeaderboardEntry>>& entries,
                        int32_t rankUpThreshold, bool eventClosed);
    int32_t GetNumEntriesInLeaderboard() const; // or the number of bands of a global event
    // The player's rank, from 1, and the number of ranked players. The position is 0 without a rank.
    void LocalPlayerRanking(int32_t& position, int32_t& total) const;
    int64_t GetLocalPlayerScore() const;
    // The places that the player has won since StoreLeaderboardPosition(). Negative after a loss.
    int32_t RankingChange() const;
    void StoreLeaderboardPosition();
    // The last rank that is promoted to the next league.
    int32_t GetPromotionRank() const;
    bool PromotionConfirmed() const { return m_promotionConfirmed; }
    void SetPromotionConfirmed() { m_promotionConfirmed = true; }
    std::string GetUserName(int32_t index) const;
    std::shared_ptr<platform::Picture> GetUserImage(int32_t index) const;
    int64_t GetUserScore(int32_t index) const;
    int64_t GetPlayerId(int32_t index) const;
    // The rank, from 1, that the score would reach.
    int32_t EstimateRank(int64_t score) const;

    // --- The bands of a global event ---

    void SetSegments(const std::optional<std::vector<EventSegmentEntry>>& segments);
    bool IsPlayerSegment(int32_t segmentIndex) const;
    float GetSegmentPercentage(int32_t segmentIndex) const;
    // Returns P for a player who is among the best P percent.
    double CalcPlayerGlobalPercentage() const;
    // The same as a whole number for the player. It is rounded up, because a player who is among the best
    // 10.2% does not get the prize of the best 10%.
    int32_t PlayerGlobalPercentage() const;

    // Plans the player's reminders of the event.
    void SetupNotifications() const;

    void OnPropertyStoreSave(PQPropertyList& propertyList, std::string_view prefix) const;
    static std::shared_ptr<Event> OnPropertyStoreLoad(const PQPropertyList& propertyList,
                                                      std::string_view prefix);

private:
    // A countdown text, and the second for which it was built.
    struct Countdown {
        std::string Text;
        int64_t Key = std::numeric_limits<int64_t>::min();
    };

    void Event_StartRunning();
    void Event_EndRunning(PlayerStateWriter& writer, const std::string& reason);
    void Event_TeamSwapCharacterSelected();

    static int32_t Count(const EventRewards& rewards) { return static_cast<int32_t>(rewards.size()); }
    // What the criterion has counted since the run began, or since the required character took over.
    int64_t LiveScore() const;
    int64_t Combine(int64_t stored, int64_t run) const;
    // What decides about the player's band. The server has sent the bands together with the global progress,
    // so the other players' growth since then must not raise the player.
    int64_t BandScore() const;
    void ReportCompletedTiers();
    void WarnShortlyBeforeTheEnd() const;
    bool IsDailyGoalReached() const;

    std::shared_ptr<EventDefinition> m_definition; // never null
    int32_t m_rewardProgress = 0;                  // the progress tiers that have been announced
    int64_t m_progress = 0;
    int64_t m_storedProgress = 0; // the criterion's value from which the run counts
    int64_t m_storedScore = 0;    // of the required character's earlier turns in this run
    int64_t m_globalProgress = 0; // as the server has sent it, with the player's runs since then
    double m_globalVelocity = 0;  // per hour
    double m_othersGrowth = 0;    // estimated, since the server has sent the progress
    int32_t m_currentLeaderboardPosition = 0;
    int32_t m_rankAtStart = -1;
    bool m_finished = false;
    bool m_enrolled = false;
    bool m_running = false;
    bool m_promotionConfirmed = false;
    std::string m_latestReward;
    std::shared_ptr<EventLeaderboard> m_leaderboard;
    std::optional<EventSegments> m_segments;
    CharacterDefines::Type m_currentCharacterType = CharacterDefines::Type::None;
    std::shared_ptr<platform::Picture> m_bannerImage;
    std::shared_ptr<platform::Picture> m_rankImage;
    mutable std::string m_cachedInfo;
    mutable Countdown m_timeStatus;
    mutable Countdown m_timeRemainingSimple;
};

} // namespace Zephrun
