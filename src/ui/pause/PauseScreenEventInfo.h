#pragma once

#include "core/Platform.h"

namespace platform {
class Text;
}

namespace Zephrun {

class Event;
class EventPrizebox;
class RankingEventEntryPicker;

// The pause page's panel of a live event. It shows either the progress towards the next prize, or the ranks
// around the player as they would be if the run ended now. It reads the event each time it is enabled.
class PauseScreenEventInfo : public Component {
    REFLECTED
protected:
    void OnEnable() override;
    void OnFrame() override;

private:
    void ShowPrizes(const Event& event) const;
    void ShowRanks(const std::shared_ptr<Event>& event) const;
    void ShowStoredRanks(const std::shared_ptr<Event>& event, int32_t rank, int32_t players) const;
    void ShowProjectedRanks(const std::shared_ptr<Event>& event, int32_t rank, int32_t storedRank,
                            int32_t players) const;
    void ShowNextReward(const std::shared_ptr<Event>& event, int32_t rank) const;

    // --- Set in the layout; each may be missing ---
    Ref<platform::Text> m_label;
    Ref<platform::Text> m_timeLeft;
    Ref<Object> m_progress;
    Ref<Object> m_ranking;
    Ref<platform::Text> m_rankingInfoText;
    Ref<EventPrizebox> m_currentProgressPrizeBox;
    Ref<EventPrizebox> m_nextProgressPrizeBox;
    // The last place that earns the next better reward.
    Ref<RankingEventEntryPicker> m_nextRewardPlayerRankingEntry;
    Ref<Object> m_promotionDivider; // shown together with it
    // Three consecutive ranks. The player can be in any of these rows.
    Ref<RankingEventEntryPicker> m_playerAboveRankingEntry;
    Ref<RankingEventEntryPicker> m_playerRankingEntry;
    Ref<RankingEventEntryPicker> m_playerBelowRankingEntry;
};

} // namespace Zephrun
