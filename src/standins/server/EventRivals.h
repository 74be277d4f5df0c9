#pragma once

#include "standins/server/EventCalendar.h"

namespace Zephrun {

// The other players of the stand-in server's live events. They are generated from the event's id, so they are
// the same in every answer, also after a restart.
struct EventRivals {
    // Their unsorted rows on the event's leaderboard. Scores grow until the event ends. `league` is the
    // player's league rank. In a ranking event it makes the rivals stronger.
    static std::vector<EventLeaderboardEntry> LeaderboardAt(const EventCalendar::Occurrence& event,
                                                            int32_t league, int64_t now);
    // What all other players of a global event have reached together.
    static int64_t GlobalProgressAt(const EventCalendar::Occurrence& event, int64_t now);
    // The score that a band of a global event needs.
    static int64_t BandScoreAt(const EventCalendar::Occurrence& event, const EventCalendar::Band& band,
                               int64_t now);
};

} // namespace Zephrun
