#pragma once

#include "standins/server/Database.h"
#include "standins/server/EventCalendar.h"

#include <map>

namespace Zephrun {

class ServerAccounts;

// The players' part in the stand-in server's live events: entries, scores, league ranks and rewards. All
// times are in milliseconds since 1970, UTC.
class ServerEvents {
public:
    static constexpr int32_t HighestLeague = 20;

    // Rewards go to the inboxes of `accounts`.
    ServerEvents(Database& database, const EventCalendar& calendar, ServerAccounts& accounts);

    // The events of the calendar with the prizes of the player's league. The hash also changes with the
    // league.
    EventsFetchResponse GetEvents(int64_t player, int64_t now);
    EventEnterResponse Enter(int64_t player, int32_t eventId, int64_t now);
    EventDataResponse GetData(int64_t player, const EventDataRequest& request, int64_t now);
    int32_t LeagueRank(int64_t player);
    void Delete(int64_t player);

    // Counts a run's score if the player has entered the event, and sends the rewards that it reaches. The
    // game starts no run after the event's end, so a late score counts too. If the player has already got the
    // result, only what the better one pays in addition is sent. The caller runs a transaction, like that of
    // SettleEvents().
    void AddScore(int64_t player, const EventScoreReport& report, int64_t now);
    // Sends the results of the events that have ended, and the rewards that all players of a global event
    // have reached together.
    void SettleEvents(int64_t player, int64_t now);

private:
    // One player's part in one event.
    struct Entry {
        int32_t EventId = 0;
        int32_t League = 0; // when the player entered
        int64_t Score = 0;
        PlayerSnapshot Team;
        bool IsConcluded = false; // the player has got the result
    };

    using Prizes = std::map<std::string, int64_t>; // the quantities of the products

    std::optional<Entry> FindEntry(int64_t player, int32_t eventId);
    EventData Describe(int64_t player, const EventCalendar::Occurrence& event, int64_t now);
    int64_t GlobalProgress(const EventCalendar::Occurrence& event, int64_t now);
    // The place, from 1, on the leaderboard or among the bands.
    int32_t PlaceOf(const Entry& entry, const EventCalendar::Occurrence& event, int64_t now);

    void PayProgress(int64_t player, const Entry& entry, const EventCalendar::Occurrence& event, int64_t now);
    // Call this again after a better score.
    void PayResult(int64_t player, const Entry& entry, const EventCalendar::Occurrence& event);
    void Promote(int64_t player, const Entry& entry, int32_t place);
    void ForgetOldEntries(int64_t player, int64_t now);
    // Sends what the player has not got yet. `earned` counts what the event's rewards pay in sum, up to this
    // one. Caption and body are names in the language table.
    void Send(int64_t player, const EventRewardDef& reward, Prizes& earned, int32_t messageType,
              const char* caption, const char* body);

    Database& m_database;
    const EventCalendar& m_calendar;
    ServerAccounts& m_accounts;
};

} // namespace Zephrun
