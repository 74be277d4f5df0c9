#pragma once

#include "server/records/EventRecords.h"

#include <string>
#include <vector>

namespace pugi {
class xml_node;
}
namespace platform {
class DataFile;
}

namespace Zephrun {

// The live events that the stand-in server offers. Each kind of event repeats for ever, so some are open on
// any date. All times are in milliseconds since 1970, UTC.
class EventCalendar {
public:
    // Made-up players of a leaderboard. Their final scores are from `Lowest` to `Highest`.
    struct RivalRange {
        int32_t Count = 0;
        int64_t Lowest = 0;
        int64_t Highest = 0;
    };
    // The best `Percent` percent of a global event's players, and the score that this takes.
    struct Band {
        int32_t Percent = 0;
        int64_t Score = 0;
    };
    struct Kind {
        int32_t Id = 0;
        int64_t FirstStart = 0;
        int64_t Period = 0;
        int64_t Length = 0;
        std::vector<EventDef> Variants; // they take turns; without ids, states and times
        RivalRange Rivals;
        double PrizeGrowth = 0;     // see RewardsIn()
        std::string TopLeagueInfo;  // replaces the objective in the highest league, from which nobody rises
        std::vector<Band> Bands;    // of a global event; the best comes first
        int64_t OthersProgress = 0; // what all other players of a global event reach together
    };
    // One event, on its dates.
    struct Occurrence {
        const EventCalendar::Kind* Kind = nullptr;
        const EventDef* Variant = nullptr;
        int32_t EventId = 0;
        int64_t Start = 0;
        int64_t End = 0;
        // When the server accepts players. It opens an event early, because the client only hears of that
        // with its next keep-alive, and checks the start itself. A daily event runs from midnight to midnight
        // in each player's own time zone, so it is open for longer than a day.
        int64_t Opens = 0;
        int64_t Closes = 0;

        EventDef::EventState StateAt(int64_t now) const;
        // How much of the event is over, from 0 to 1.
        double Elapsed(int64_t now) const;
        // The prizes for the places, for a player of this league rank.
        std::vector<EventRewardDef> RewardsIn(int32_t league) const;
    };

    // Adds a kind of event from an element <event>. Throws a DataError.
    void Read(const platform::DataFile& file, pugi::xml_node event);

    // Returns nothing for an id that no event has.
    std::optional<Occurrence> Find(int32_t eventId) const;
    // The open events, those that ended lately, and the next one of each kind if it is near.
    std::vector<Occurrence> ListedAt(int64_t now) const;
    // What the server tells about them, with the prizes of the lowest league. The hash changes when an event
    // opens, closes, appears or disappears.
    EventsFetchResponse DescribeAt(int64_t now) const;

private:
    static Occurrence OccurrenceOf(const Kind& kind, int64_t index);

    std::vector<Kind> m_kinds;
};

} // namespace Zephrun
