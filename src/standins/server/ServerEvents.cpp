#include "standins/server/ServerEvents.h"

#include "platform/text/Format.h"
#include "server/records/InboxRecords.h"
#include "standins/server/EventRivals.h"
#include "standins/server/ServerAccounts.h"

namespace Zephrun {

using namespace platform;

namespace {

// No reward needs more, and sums of such scores do not overflow.
constexpr int64_t highestScore = std::numeric_limits<int32_t>::max();

constexpr int64_t minute = 60 * 1000;
// How long after its end an event gets its result, at the earliest. A run that began in the last moment may
// still be loading. The game asks for the result 256 seconds after the end or later.
constexpr int64_t resultDelay = 4 * minute;
// For this time after an event's end, the scores of a device that was offline still count.
constexpr int64_t lateScoreLimit = 365 * 24 * 60 * minute;

bool IsResultDue(const EventCalendar::Occurrence& event, int64_t now) {
    return now >= event.Closes + resultDelay;
}

int32_t MessageType(MessageItem::Types type, int32_t eventId) { return type + 16 * eventId; }

// The texts of the messages, as names in the language table. The caption is the event's title, because two
// events of a class can be open at the same time.
struct RewardTexts {
    const char* Caption;
    const char* Stage;
    const char* Complete;
    const char* Result;
};
RewardTexts TextsOf(const EventDef& event) {
    static constexpr RewardTexts textsByType[] = {
        {"EVENT_PROGRESS_TITLE", "EVENT_PROGRESS_STAGE_BODY", "EVENT_PROGRESS_COMPLETE_BODY",
         "EVENT_RANKING_COMPLETE_BODY"},
        {"EVENT_RANKING_TITLE", "EVENT_PROGRESS_STAGE_BODY", "EVENT_PROGRESS_COMPLETE_BODY",
         "EVENT_RANKING_COMPLETE_BODY"},
        {"EVENT_DAILY_TITLE", "EVENT_DAILY_STAGE_BODY", "EVENT_DAILY_STAGE_BODY",
         "EVENT_RANKING_COMPLETE_BODY"},
        {"EVENT_GLOBAL_TITLE", "EVENT_GLOBAL_STAGE_BODY", "EVENT_GLOBAL_STAGE_BODY",
         "EVENT_GLOBAL_COMPLETE_BODY"},
    };
    RewardTexts texts = textsByType[event.m_type];
    if (!event.m_title.empty()) texts.Caption = event.m_title.c_str();
    return texts;
}

} // namespace

ServerEvents::ServerEvents(Database& database, const EventCalendar& calendar, ServerAccounts& accounts)
    : m_database(database), m_calendar(calendar), m_accounts(accounts) {
    m_database.Run("CREATE TABLE IF NOT EXISTS league (account INTEGER PRIMARY KEY, rank INTEGER NOT NULL)");
    m_database.Run(
        "CREATE TABLE IF NOT EXISTS eventEntry ("
        "account INTEGER, event INTEGER, league INTEGER NOT NULL, score INTEGER NOT NULL DEFAULT 0,"
        "team1 INTEGER NOT NULL DEFAULT 0, team2 INTEGER NOT NULL DEFAULT 0,"
        "concluded INTEGER NOT NULL DEFAULT 0, PRIMARY KEY (account, event)) WITHOUT ROWID");
}

int32_t ServerEvents::LeagueRank(int64_t player) {
    Database::Rows league = m_database.Query("SELECT rank FROM league WHERE account = ?", player);
    return league.Next() ? static_cast<int32_t>(league.Integer(0)) : 0;
}

void ServerEvents::Delete(int64_t player) {
    m_database.Run("DELETE FROM eventEntry WHERE account = ?", player);
    m_database.Run("DELETE FROM league WHERE account = ?", player);
}

std::optional<ServerEvents::Entry> ServerEvents::FindEntry(int64_t player, int32_t eventId) {
    Database::Rows row = m_database.Query(
        "SELECT league, score, team1, team2, concluded FROM eventEntry WHERE account = ? AND event = ?",
        player, int64_t{eventId});
    if (!row.Next()) return {};
    Entry entry{eventId, static_cast<int32_t>(row.Integer(0)), row.Integer(1), {}, row.Integer(4) != 0};
    entry.Team.m_playerData1 = row.Integer(2);
    entry.Team.m_playerData2 = row.Integer(3);
    return entry;
}

EventsFetchResponse ServerEvents::GetEvents(int64_t player, int64_t now) {
    EventsFetchResponse response = m_calendar.DescribeAt(now);
    const int32_t league = LeagueRank(player);
    for (EventDef& event : response.m_events) {
        const std::optional<Entry> entry = FindEntry(player, event.m_eventId);
        const int32_t eventLeague = entry ? entry->League : league;
        const EventCalendar::Occurrence occurrence = *m_calendar.Find(event.m_eventId);
        event.m_rewards = occurrence.RewardsIn(eventLeague);
        if (eventLeague >= HighestLeague && !occurrence.Kind->TopLeagueInfo.empty())
            event.m_info = occurrence.Kind->TopLeagueInfo;
    }
    if (!response.m_events.empty()) response.m_eventsHash += Format(" {0}", league);
    return response;
}

EventEnterResponse ServerEvents::Enter(int64_t player, int32_t eventId, int64_t now) {
    EventEnterResponse response;
    const std::optional<EventCalendar::Occurrence> event = m_calendar.Find(eventId);
    if (!event) {
        response.m_enterStatus = EventEnterResponse::EventNotFound;
    } else if (event->StateAt(now) != EventDef::Open) {
        response.m_enterStatus = EventEnterResponse::EventNotOpen;
    } else {
        m_database.Run("INSERT OR IGNORE INTO eventEntry (account, event, league) VALUES (?, ?, ?)", player,
                       int64_t{eventId}, int64_t{LeagueRank(player)});
        response.m_eventData = Describe(player, *event, now);
    }
    return response;
}

EventDataResponse ServerEvents::GetData(int64_t player, const EventDataRequest& request, int64_t now) {
    EventDataResponse response;
    for (const int32_t eventId : request.m_events)
        if (const auto event = m_calendar.Find(eventId))
            response.m_eventDatas.push_back(Describe(player, *event, now));
    return response;
}

EventData ServerEvents::Describe(int64_t player, const EventCalendar::Occurrence& event, int64_t now) {
    const std::optional<Entry> entry = FindEntry(player, event.EventId);
    const int64_t score = entry ? entry->Score : 0;
    EventData data;
    data.m_eventId = event.EventId;
    data.m_eventState = event.StateAt(now);
    if (!entry || entry->League < HighestLeague) data.m_rankUpThreshold = event.Variant->m_rankUpThreshold;
    data.m_eventProgress = score;
    if (event.Variant->m_type == EventDef::Global) {
        data.m_eventGlobalProgress = GlobalProgress(event, now);
        if (now >= event.Start && now < event.End)
            data.m_eventGlobalProgressVelocity =
                event.Kind->OthersProgress * 60 * 60 * 1000 / (event.End - event.Start);
        data.m_segments.emplace();
        for (const EventCalendar::Band& band : event.Kind->Bands) {
            EventSegmentEntry& segment = data.m_segments->emplace_back();
            // The client compares the bands with the progress of all players, of which this player's score is
            // the part that decides.
            segment.m_score = EventRivals::BandScoreAt(event, band, now) + data.m_eventGlobalProgress - score;
            segment.m_percent = band.Percent;
        }
        return data;
    }
    // Players meet their rivals when they enter. Until then, the client explains the event and its prizes.
    if (!entry || event.Kind->Rivals.Count == 0) return data;
    data.m_entries = EventRivals::LeaderboardAt(event, entry->League, now);
    EventLeaderboardEntry& row = data.m_entries->emplace_back();
    row.m_playerId = player;
    row.m_score = score;
    row.m_playerRating = entry->League;
    row.m_snapshot = entry->Team;
    return data;
}

int64_t ServerEvents::GlobalProgress(const EventCalendar::Occurrence& event, int64_t now) {
    Database::Rows accounts =
        m_database.Query("SELECT sum(score) FROM eventEntry WHERE event = ?", int64_t{event.EventId});
    accounts.Next();
    return EventRivals::GlobalProgressAt(event, now) + accounts.Integer(0);
}

int32_t ServerEvents::PlaceOf(const Entry& entry, const EventCalendar::Occurrence& event, int64_t now) {
    std::ptrdiff_t better = 0;
    if (event.Variant->m_type == EventDef::Global) {
        better = std::ranges::count_if(event.Kind->Bands, [&](const EventCalendar::Band& band) {
            return EventRivals::BandScoreAt(event, band, now) > entry.Score;
        });
    } else {
        better = std::ranges::count_if(
            EventRivals::LeaderboardAt(event, entry.League, now),
            [&](const EventLeaderboardEntry& rival) { return rival.m_score > entry.Score; });
    }
    return static_cast<int32_t>(better) + 1;
}

// --- Scores and rewards ---

void ServerEvents::AddScore(int64_t player, const EventScoreReport& report, int64_t now) {
    const std::optional<EventCalendar::Occurrence> event = m_calendar.Find(report.m_eventId);
    std::optional<Entry> entry = FindEntry(player, report.m_eventId);
    if (!event || !entry || report.m_score <= 0) return;
    const int64_t run = std::min(report.m_score, highestScore);
    const int64_t before = entry->Score;
    entry->Score = event->Variant->m_type == EventDef::Ranking ? std::max(before, run)
                                                               : std::min(before + run, highestScore);
    if (entry->Score == before) return;
    // An event is open again if the clock was ahead and has been set right.
    entry->IsConcluded &= IsResultDue(*event, now);
    m_database.Run("UPDATE eventEntry SET score = ?, team1 = ?, team2 = ?, concluded = ? "
                   "WHERE account = ? AND event = ?",
                   entry->Score, report.m_snapshot.m_playerData1, report.m_snapshot.m_playerData2,
                   int64_t{entry->IsConcluded}, player, int64_t{report.m_eventId});
    PayProgress(player, *entry, *event, now);
    if (entry->IsConcluded) PayResult(player, *entry, *event);
}

void ServerEvents::SettleEvents(int64_t player, int64_t now) {
    std::vector<int32_t> eventIds;
    Database::Rows rows =
        m_database.Query("SELECT event FROM eventEntry WHERE account = ? AND NOT concluded", player);
    while (rows.Next()) eventIds.push_back(static_cast<int32_t>(rows.Integer(0)));
    for (const int32_t eventId : eventIds) {
        const std::optional<EventCalendar::Occurrence> event = m_calendar.Find(eventId);
        const std::optional<Entry> entry = FindEntry(player, eventId);
        if (event) PayProgress(player, *entry, *event, now);
        if (event && !IsResultDue(*event, now)) continue;
        if (event) PayResult(player, *entry, *event);
        m_database.Run("UPDATE eventEntry SET concluded = 1 WHERE account = ? AND event = ?", player,
                       int64_t{eventId});
    }
    ForgetOldEntries(player, now);
}

void ServerEvents::ForgetOldEntries(int64_t player, int64_t now) {
    std::vector<int64_t> oldEvents;
    Database::Rows rows =
        m_database.Query("SELECT event FROM eventEntry WHERE account = ? AND concluded", player);
    while (rows.Next()) {
        const auto event = m_calendar.Find(static_cast<int32_t>(rows.Integer(0)));
        if (!event || event->Closes + lateScoreLimit <= now) oldEvents.push_back(rows.Integer(0));
    }
    for (const int64_t eventId : oldEvents)
        m_database.Run("DELETE FROM eventEntry WHERE account = ? AND event = ?", player, eventId);
}

void ServerEvents::PayProgress(int64_t player, const Entry& entry, const EventCalendar::Occurrence& event,
                               int64_t now) {
    if (entry.Score <= 0) return;
    const bool isGlobal = event.Variant->m_type == EventDef::Global;
    const int64_t progress = isGlobal ? GlobalProgress(event, now) : entry.Score;
    const RewardTexts texts = TextsOf(*event.Variant);
    const std::vector<EventRewardDef>& rewards = event.Variant->m_progressRewards;
    Prizes earned;
    for (const EventRewardDef& reward : rewards) {
        if (reward.m_threshold > progress) return;
        Send(player, reward, earned, MessageType(MessageItem::EventRewardProgress, event.EventId),
             texts.Caption, &reward == &rewards.back() ? texts.Complete : texts.Stage);
    }
}

void ServerEvents::PayResult(int64_t player, const Entry& entry, const EventCalendar::Occurrence& event) {
    if (entry.Score <= 0) return;
    const int32_t place = PlaceOf(entry, event, event.End);
    if (event.Variant->m_type == EventDef::Ranking && place <= event.Variant->m_rankUpThreshold)
        Promote(player, entry, place);
    const std::vector<EventRewardDef> rewards = event.RewardsIn(entry.League);
    const auto reward = std::ranges::find_if(
        rewards, [place](const EventRewardDef& candidate) { return candidate.m_threshold >= place; });
    if (reward == rewards.end()) return;
    const RewardTexts texts = TextsOf(*event.Variant);
    Prizes earned;
    Send(player, *reward, earned, MessageType(MessageItem::EventRewardFinal, event.EventId), texts.Caption,
         texts.Result);
}

void ServerEvents::Promote(int64_t player, const Entry& entry, int32_t place) {
    const int32_t league = LeagueRank(player) + 1;
    if (league > HighestLeague) return;
    MessageItem message;
    message.m_messageType = MessageType(MessageItem::EventRank, entry.EventId);
    message.m_messageCaption = "EVENT_RANK_PROMOTED";
    message.m_messageBody = Format("EVENT_RANK_PROMOTED_BODY,{0},{1},{2}", place, entry.Score, league);
    const bool isNew = m_accounts.AddMessage(player, Format("event rank {0}", entry.EventId), message);
    if (!isNew) return; // the player had already risen before a late score
    m_database.Run("INSERT OR REPLACE INTO league VALUES (?, ?)", player, int64_t{league});
    // The player may have entered the next week before this result.
    m_database.Run("UPDATE eventEntry SET league = ? WHERE account = ? AND event > ? AND NOT concluded",
                   int64_t{league}, player, int64_t{entry.EventId});
}

// A late score can lead to a better result, and an update of the game can change an event's rewards while it
// is open. So the messages of the event are the record of what has been paid, whatever it was paid for.
void ServerEvents::Send(int64_t player, const EventRewardDef& reward, Prizes& earned, int32_t messageType,
                        const char* caption, const char* body) {
    for (const RewardDef& prize : reward.m_rewardList) {
        const int64_t total = earned[prize.m_productId] += prize.m_quantity;
        Database::Rows sent =
            m_database.Query("SELECT sum(json_extract(item, '$.giftQuantity')) FROM message "
                             "WHERE account = ? AND key GLOB ? AND json_extract(item, '$.giftProductId') = ?",
                             player, Format("event reward {0}, *", messageType), prize.m_productId);
        sent.Next();
        const int64_t missing = total - sent.Integer(0);
        if (missing <= 0) continue;
        MessageItem message;
        message.m_messageType = messageType;
        message.m_messageCaption = caption;
        message.m_messageBody = body;
        message.m_giftProductId = prize.m_productId;
        message.m_giftQuantity = static_cast<int32_t>(missing);
        m_accounts.AddMessage(
            player, Format("event reward {0}, {1} {2}", messageType, prize.m_productId, total), message);
    }
}

} // namespace Zephrun
