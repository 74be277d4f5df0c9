#pragma once

#include "core/Platform.h"

namespace Zephrun {

class Event;
class EventLeaderboard;

// One row of a live event's ranking: the rank, its prize, and the player who holds it.
// PENDING: RankingEventEntry. Placeholder: it shows nothing.
class RankingEventEntry : public Component {
    REFLECTED
public:
    // Shows the row at an index from 0. Either the event or the leaderboard may be null. A rank above 0 is
    // shown in place of the row's own.
    void RefreshLayout(Event* /*event*/, EventLeaderboard* /*leaderboard*/, int32_t /*leaderboardIndex*/,
                       int32_t /*fakeRank*/) {}
};

} // namespace Zephrun
