#pragma once

#include "core/time/PQTime.h"
#include "server/records/EventRecords.h"
#include "shell/CharacterDefines.h"

#include <array>
#include <memory>
#include <string>

namespace platform {
class Picture;
}

namespace Zephrun {

class EventLeaderboard;

// The server's description of a live event. Its texts are not checked.
// PENDING: EventDefinition. Placeholder: it holds only what shapes a run, and when the event runs.
class EventDefinition {
public:
    using LineUp = std::array<CharacterDefines::Type, 3>;
    enum class Classification : int32_t { Progress = 0, Ranking = 1, Daily = 2, Global = 3 };

    explicit EventDefinition(std::string specialBoss = {}, std::string specialZones = {},
                             std::string track = {}, LineUp specialLineUp = {})
        : m_specialBoss(std::move(specialBoss)),
          m_specialZones(std::move(specialZones)),
          m_track(std::move(track)),
          m_specialLineUp(specialLineUp) {}

    // PENDING: EventDefinition. Reads only the id, the state and the times.
    void CreateFromServerData(const EventDef& serverData);

    int32_t EventId() const { return m_eventId; }
    bool IsClosed() const { return m_state == EventDef::Closed; }
    const DateTime& Expiry() const { return m_expiry; } // UTC, like the start
    TimeSpan TimeUntilStart() const { return m_startTime - PQTime::GetCurrentTime().CurrentTime; }

    // Decides which event announces itself with a dialog first.
    int32_t Priority() const { return -1; }
    // Names the dialog's content.
    const std::string& ContentId() const { return m_contentId; }
    // The boss of the event's runs; empty when there is no boss.
    const std::string& SpecialBoss() const { return m_specialBoss; }
    // Zone names separated by commas; empty for the normal zones.
    const std::string& SpecialZones() const { return m_specialZones; }
    // The name of a group of section templates; empty for the standard ones.
    const std::string& Track() const { return m_track; }
    // The team that the event prescribes, from left to right.
    const LineUp& SpecialLineUp() const { return m_specialLineUp; }
    bool HasSpecialLineUp() const { return m_specialLineUp[1] != CharacterDefines::Type::None; }

private:
    int32_t m_eventId = -1;
    int32_t m_state = EventDef::Inactive;
    DateTime m_startTime;
    DateTime m_expiry;
    std::string m_contentId;
    std::string m_specialBoss;
    std::string m_specialZones;
    std::string m_track;
    LineUp m_specialLineUp;
};

// One band of an event's rewards.
// PENDING: EventReward. Placeholder: no event has rewards.
class EventReward {
public:
    // The most valuable prize. A reward without prizes gives 0 gold rings.
    void GetTopPrize(std::string& productId, int32_t& quantity) const {
        productId = "GoldRing";
        quantity = 0;
    }

    int32_t m_threshold = 0; // the last rank that still earns the reward
};

// One live event, with the player's progress in it.
// PENDING: Event. Placeholder: it holds only its definition, and has no id, title or reward.
class Event {
public:
    explicit Event(EventDefinition definition) : m_definition(std::move(definition)) {}
    const EventDefinition& Def() const { return m_definition; }
    int32_t EventId() const { return 0; }
    bool HasStarted() const { return false; }
    // The tickets that a run costs.
    int32_t Cost() const { return 0; }
    std::string Title() const { return {}; }
    std::string Info() const { return {}; }
    std::string Goal() const { return {}; }
    EventDefinition::Classification EventClassification() const { return {}; }
    // The picture of the league in which the player entered the event, or null.
    std::shared_ptr<platform::Picture> RankIcon() const { return nullptr; }
    // PENDING: Event. Must be true if the definition's criterion is CriteriaScore.
    bool HasScoreCriteria() const { return false; }
    int32_t Progress() const { return 0; }
    int32_t GetLocalPlayerScore() const { return 0; }
    // The product id of the last reward that the event gave.
    std::string LatestReward() const { return {}; }
    int32_t GetNumProgressRewards() const { return 0; }
    // Returns null for an invalid index, like GetRankingReward().
    const EventReward* GetProgressReward(int32_t /*index*/) const { return nullptr; }
    float PercentageComplete() const { return 0; } // at most 100

    // --- Ranking events ---
    std::shared_ptr<EventLeaderboard> GetLeaderboard() const { return nullptr; }
    std::string GetUserName(int32_t /*index*/) const { return {}; }
    std::shared_ptr<platform::Picture> GetUserImage(int32_t /*index*/) const { return nullptr; }
    // Whether a rank, from 1, earns a reward.
    bool IsRankingPlaceRewarded(int32_t /*rank*/) const { return false; }
    // Of a global event: the best players of this share of all belong to the segment.
    float GetSegmentPercentage(int32_t /*index*/) const { return 0; }
    // The player's rank, from 1, and the number of ranked players. The position is 0 without a rank.
    void LocalPlayerRanking(int32_t& position, int32_t& count) const { position = count = 0; }
    // The stored score at an index from 0. Returns -1 without a leaderboard.
    int32_t GetUserScore(int32_t /*index*/) const { return -1; }
    // The rank, from 1, that the score would reach.
    int32_t EstimateRank(int32_t /*score*/) const { return 1; }
    const EventReward* GetRankingReward(int32_t /*index*/) const { return nullptr; }
    // The index of the reward for a rank from 0. Returns -1 without ranking rewards.
    int32_t CalcRewardIndexFromRank(int32_t /*rank*/) const { return -1; }

private:
    EventDefinition m_definition;
};

} // namespace Zephrun
