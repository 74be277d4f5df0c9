#pragma once

#include "core/Platform.h"

namespace Zephrun {

class Event;
class EventLeaderboard;

// Shows one row of a ranking in one of four layouts, and keeps it up to date. Players who are about to be
// promoted have a style of their own, and so has the player. On a friends' leaderboard, the members have the
// style of a promotion. Each layout has a RankingEventEntry, and may be missing.
//
// For the index, see RankingEventEntry.
class RankingEventEntryPicker : public Component {
    REFLECTED
public:
    void setup(std::shared_ptr<Event> rankingEvent, int32_t index);
    void setup(std::shared_ptr<EventLeaderboard> leaderboard, int32_t index);
    // Shows the row `realRank`, an index, with another rank and the prize of that rank.
    void FakeEntry(std::shared_ptr<Event> rankingEvent, int32_t rank, int32_t realRank);
    // Prepares a row that the page's own animation then opens.
    void NewEntry(std::shared_ptr<Event> rankingEvent, int32_t index);
    void RefreshLayout();
    // Opens the dialog "friend_info".
    void ShowPlayerInfo();

    int32_t LeaderboardIndex() const { return m_leaderboardIndex; }

protected:
    void OnFrame() override;

private:
    void ShowRow(std::shared_ptr<Event> rankingEvent, std::shared_ptr<EventLeaderboard> leaderboard,
                 int32_t index, int32_t fakeRank);
    // `rank` is an index from 0.
    void PickLayout(int32_t rank, bool isPlayer);

    Ref<Object> m_normalLayout;
    Ref<Object> m_promotionLayout;
    Ref<Object> m_normalPlayerLayout;
    Ref<Object> m_promotionPlayerLayout;

    int32_t m_leaderboardIndex = -1;
    int32_t m_fakeRank = -1; // above 0 if the row shows another rank than its own
    std::shared_ptr<Event> m_rankingEvent;
    std::shared_ptr<EventLeaderboard> m_leaderboard;
    Ref<Object> m_activeLayout;
    bool m_isNewRow = false;
};

} // namespace Zephrun
