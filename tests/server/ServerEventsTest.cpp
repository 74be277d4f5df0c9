#include "standins/server/ServerEvents.h"

#include "core/events/PQEventDispatch.h"
#include "platform/files/Files.h"
#include "platform/files/SettingsFile.h"
#include "platform/text/Format.h"
#include "profile/inbox/InboxManager.h"
#include "profile/missions/MissionManager.h"
#include "runner/character/Character.h"
#include "runner/character/Team.h"
#include "server/ServerDispatchEvents.h"
#include "shell/flow/GameFlow.h"
#include "standins/server/StandInServer.h"
#include "store/Vendor.h"
#include "store/events/EventLeaderboard.h"
#include "store/events/EventsController.h"
#include "tests/server/SessionTest.h"
#include "track/supply/TrackResourcesManager.h"

#include <set>

namespace {

using namespace Zephrun;
using platform::Files;
using platform::Format;

constexpr int64_t minute = 60 * 1000;
constexpr int64_t hour = 60 * minute;
constexpr int64_t day = 24 * hour;
constexpr int64_t firstDay = 20'515 * day; // a Tuesday in March 2026
const std::string defaultEvents = SOURCE_FOLDER "/data/standins/events.xml";

// One player's account on a server, without a network.
class ServerEventsTest : public testing::Test {
protected:
    explicit ServerEventsTest(const std::string& events = defaultEvents)
        : m_content(ServerContent::Read("", events)) {
        Restart();
        LogIn();
    }

    void Restart() { m_accounts.emplace(m_folder / "accounts.db", m_content); }
    // Restarts with another version of the events.
    void Update(const std::string& events) {
        Files::WriteWhole(m_folder / "events.xml", events);
        m_accounts.reset();
        m_content = ServerContent::Read("", m_folder / "events.xml");
        Restart();
    }
    LoginResponse LogIn() {
        LoginResponse response;
        EXPECT_TRUE(m_accounts->LogIn(Player, response));
        return response;
    }
    KeepAliveResponse KeepAlive(int64_t now) {
        KeepAliveResponse response;
        m_accounts->KeepAlive(Player, response, now);
        return response;
    }
    // Uploads the score of one run.
    PostPlayerStateResponse Upload(int32_t eventId, int64_t score, int64_t marker, int64_t now) {
        PostPlayerStateRequest request;
        request.m_requestMarker = marker;
        request.m_baseStateVersion = m_accounts->GetPlayerState(Player).m_stateVersion;
        EventScoreReport& report = request.m_transactionList.emplace_back().m_eventScore.emplace();
        report.m_eventId = eventId;
        report.m_score = score;
        return m_accounts->PostPlayerState(Player, request, now);
    }
    int32_t Enter(int32_t eventId, int64_t now) {
        return m_accounts->Events().Enter(Player, eventId, now).m_enterStatus;
    }
    EventData Data(int32_t eventId, int64_t now) {
        EventDataRequest request;
        request.m_events = {eventId};
        return m_accounts->Events().GetData(Player, request, now).m_eventDatas.at(0);
    }
    EventCalendar::Occurrence Open(EventDef::EventType type, int64_t now) const {
        for (const EventCalendar::Occurrence& event : m_content.Events.ListedAt(now))
            if (event.Variant->m_type == type && event.StateAt(now) == EventDef::Open && event.Start <= now)
                return event;
        throw std::runtime_error("No such event is open");
    }
    // The kinds of the messages in the inbox with their gifts.
    std::string Inbox() {
        std::string text;
        for (const MessageItem& message : m_accounts->GetMessages(Player).m_messages)
            text += Format("{0} {1}x{2}|", message.m_messageType % 16, message.m_giftProductId.value_or("-"),
                           message.m_giftQuantity);
        return text;
    }

    static constexpr int64_t Player = 5'000'000;
    const TestFolder m_folder;
    ServerContent m_content;
    std::optional<ServerAccounts> m_accounts;
};

TEST_F(ServerEventsTest, EventsOfAllClassesAreOpenOnAnyDateAndKeepTheirIds) {
    std::map<int32_t, int64_t> starts;
    for (int64_t now = firstDay; now < firstDay + 730 * day; now += 29 * hour + 13 * minute) {
        int openOfClass[4] = {};
        const EventsFetchResponse events = m_content.Events.DescribeAt(now);
        for (const EventDef& event : events.m_events) {
            EXPECT_LT(event.m_startTimeUTC, now + day);
            EXPECT_GT(event.m_endTimeUTC, now - 2 * day);
            EXPECT_EQ(starts.emplace(event.m_eventId, event.m_startTimeUTC).first->second,
                      event.m_startTimeUTC);
            EXPECT_EQ(m_content.Events.Find(event.m_eventId)->Start, event.m_startTimeUTC);
            // A message's type contains the id.
            EXPECT_EQ((event.m_eventId * 16 + MessageItem::EventRank) / 16, event.m_eventId);
            // The next short event may start in a moment.
            const bool isOpen = event.m_startTimeUTC <= now + 3 * minute && event.m_endTimeUTC > now;
            if (isOpen && event.m_state != EventDef::Closed) ++openOfClass[event.m_type];
        }
        for (const int open : openOfClass) EXPECT_GE(open, 1) << now;
    }
}

TEST_F(ServerEventsTest, TheHashChangesWhenAnEventOpensOrCloses) {
    const auto hashAt = [&](int64_t now) { return m_content.Events.DescribeAt(now).m_eventsHash; };
    const EventCalendar::Occurrence parcels = m_content.Events.ListedAt(firstDay + hour).at(4);
    for (const int64_t change : {parcels.Opens, parcels.Closes}) {
        EXPECT_NE(hashAt(change - 1), hashAt(change));
        EXPECT_EQ(hashAt(change), hashAt(change + minute));
    }
}

TEST_F(ServerEventsTest, OnlyAnOpenEventCanBeEntered) {
    const EventCalendar::Occurrence event = Open(EventDef::Ranking, firstDay);
    EXPECT_EQ(Enter(event.EventId, event.Start - hour - 1), EventEnterResponse::EventNotOpen);
    EXPECT_EQ(Enter(event.EventId, event.Start), EventEnterResponse::Entered);
    EXPECT_EQ(Enter(event.EventId, event.End - 1), EventEnterResponse::Entered);
    EXPECT_EQ(Enter(event.EventId, event.End), EventEnterResponse::EventNotOpen);
    for (const int32_t unknown : {0, -5, 31, std::numeric_limits<int32_t>::max()})
        EXPECT_EQ(Enter(unknown, firstDay), EventEnterResponse::EventNotFound);
    // A day starts earlier in the east than in UTC.
    const EventCalendar::Occurrence daily = Open(EventDef::Daily, firstDay);
    EXPECT_EQ(Enter(daily.EventId, daily.Start - 8 * hour), EventEnterResponse::Entered);
}

TEST_F(ServerEventsTest, CountsEachRunOnceAndPaysEachProgressRewardOnce) {
    const int64_t now = firstDay + 2 * day + 13 * hour; // Thursday everywhere, so rings count
    const EventCalendar::Occurrence event = Open(EventDef::Daily, now);
    Upload(event.EventId, 500, 1, now); // not entered yet
    EXPECT_EQ(Data(event.EventId, now).m_eventProgress, 0);

    Enter(event.EventId, now);
    for (int attempt = 0; attempt < 2; ++attempt) {
        const PostPlayerStateResponse response = Upload(event.EventId, 120, 2, now);
        EXPECT_EQ(response.m_events, std::vector{event.EventId});
        EXPECT_TRUE(response.m_newMessage);
        EXPECT_EQ(Data(event.EventId, now).m_eventProgress, 120);
        EXPECT_EQ(Inbox(), "3 GoldRingx1000|");
    }
    Upload(event.EventId, 400, 3, now);
    EXPECT_EQ(Data(event.EventId, now).m_eventProgress, 520);
    EXPECT_EQ(Inbox(), "3 GoldRingx1000|3 KorrinRingx15|");
    Upload(event.EventId, std::numeric_limits<int64_t>::max(), 4, now);
    EXPECT_EQ(Data(event.EventId, now).m_eventProgress, std::numeric_limits<int32_t>::max());
}

TEST_F(ServerEventsTest, AfterAnUpdateOfTheStagesAPlayerGetsWhatIsMissing) {
    const auto update = [&](std::initializer_list<std::pair<int, const char*>> stages) {
        std::string events;
        for (const auto& [threshold, prize] : stages)
            events += Format("<progressReward at='{0}' product={1}/>", threshold, prize);
        Update("<server><event id='1' class='Progress' period='24' length='24'>" + events +
               "</event></server>");
    };
    constexpr const char *rings = "'GoldRing' quantity='1000'", *moreRings = "'GoldRing' quantity='1200'",
                         *korrinRings = "'KorrinRing' quantity='15'", *boxes = "'GoldBox' quantity='2'",
                         *oneBox = "'SilverBox' quantity='1'";
    const struct {
        const char* Change;
        std::initializer_list<std::pair<int, const char*>> Stages;
        std::string AtOnce;
        std::string Later; // when all stages are reached
    } cases[] = {
        {"none", {{100, rings}, {350, korrinRings}, {800, boxes}}, "", "3 KorrinRingx15|3 GoldBoxx2|"},
        {"higher", {{150, rings}, {400, korrinRings}, {900, boxes}}, "", "3 KorrinRingx15|3 GoldBoxx2|"},
        {"lower", {{50, rings}, {100, korrinRings}, {350, boxes}}, "3 KorrinRingx15|", "3 GoldBoxx2|"},
        {"one more", {{50, oneBox}, {100, rings}, {800, boxes}}, "3 SilverBoxx1|", "3 GoldBoxx2|"},
        {"one less", {{350, korrinRings}, {800, boxes}}, "", "3 KorrinRingx15|3 GoldBoxx2|"},
        {"a second one with rings", {{100, rings}, {110, rings}}, "3 GoldRingx1000|", ""},
        {"a better prize", {{100, moreRings}, {800, boxes}}, "3 GoldRingx200|", "3 GoldBoxx2|"},
    };
    for (const auto& [change, stages, atOnce, later] : cases) {
        for (const bool isOldDatabase : {false, true}) {
            SCOPED_TRACE(Format("{0} {1}", change, isOldDatabase));
            update({{100, rings}, {350, korrinRings}, {800, boxes}});
            m_accounts->Delete(Player);
            LogIn();
            const int32_t eventId = Open(EventDef::Progress, firstDay).EventId;
            Enter(eventId, firstDay);
            Upload(eventId, 120, 1, firstDay);
            std::string inbox = "3 GoldRingx1000|";
            ASSERT_EQ(Inbox(), inbox);
            // Earlier versions identified a stage by its threshold.
            if (isOldDatabase)
                Database(m_folder / "accounts.db", "")
                    .Run("UPDATE message SET key = ?", Format("event reward {0}, 100, 0", 3 + 16 * eventId));
            update(stages);
            for (const std::string& sent : {atOnce, std::string()}) {
                KeepAlive(firstDay);
                EXPECT_EQ(Inbox(), inbox += sent);
            }
            Upload(eventId, 1000, 2, firstDay);
            EXPECT_EQ(Inbox(), inbox += later);
            Upload(eventId, 1000, 3, firstDay);
            EXPECT_EQ(Inbox(), inbox);
        }
    }
}

TEST_F(ServerEventsTest, APlayerWhoWasOfflineGetsTheLeaguesResultOnceAndIsPromoted) {
    const EventCalendar::Occurrence event = Open(EventDef::Ranking, firstDay);
    Enter(event.EventId, firstDay);
    Upload(event.EventId, 90'000, 1, firstDay);
    Upload(event.EventId, 5'000, 2, firstDay); // a ranking event keeps the best run
    EXPECT_EQ(Data(event.EventId, firstDay).m_eventProgress, 90'000);
    EXPECT_EQ(KeepAlive(event.End + minute).m_playerRank, 0); // the last run may still be under way
    EXPECT_EQ(Inbox(), "");

    const int64_t later = event.End + 40 * day;
    EXPECT_EQ(LogIn().m_playerRank, 0); // another run may wait for its upload
    EXPECT_EQ(Inbox(), "");
    for (int login = 0; login < 2; ++login) {
        Restart();
        EXPECT_EQ(KeepAlive(later).m_playerRank, 1);
        EXPECT_EQ(LogIn().m_playerRank, 1);
        EXPECT_EQ(Inbox(), "2 -x0|4 KorrinRingx50|");
        EXPECT_EQ(Data(event.EventId, later).m_eventState, EventDef::Closed);
    }
}

TEST_F(ServerEventsTest, AScoreAfterTheResultBringsWhatTheBetterPlacePaysInAddition) {
    const EventCalendar::Occurrence event = Open(EventDef::Ranking, firstDay);
    Enter(event.EventId, firstDay);
    const EventData ranking = Data(event.EventId, event.End);
    std::vector<int64_t> scores; // of the rivals, the best first
    for (const EventLeaderboardEntry& row : *ranking.m_entries) scores.push_back(row.m_score);
    std::ranges::sort(scores, std::greater());
    const int64_t later = event.End + 5 * day;
    KeepAlive(later);

    const struct {
        int Place;
        std::string Sent;
    } runs[] = {
        {14, ""}, {12, "4 GoldRingx300|"}, {11, ""}, {8, "4 GoldRingx500|"}, {4, "2 -x0|4 KorrinRingx20|"},
        {6, ""},  {1, "4 KorrinRingx30|"}};
    std::string inbox;
    for (const auto& [place, sent] : runs) {
        SCOPED_TRACE(place);
        inbox += sent;
        for (int attempt = 0; attempt < 2; ++attempt) {
            Upload(event.EventId, scores.at(place - 1) + 1, place, later);
            EXPECT_EQ(KeepAlive(later).m_playerRank, inbox.find("2 -x0") == inbox.npos ? 0 : 1);
            EXPECT_EQ(Inbox(), inbox);
        }
    }

    const int64_t tooLate = event.End + 366 * day;
    KeepAlive(tooLate);
    Upload(event.EventId, 1'000'000, 20, tooLate);
    EXPECT_EQ(Data(event.EventId, tooLate).m_eventProgress, 0) << "old events are forgotten";
}

// The server's clock was ahead, ended the event, and was then set right.
TEST_F(ServerEventsTest, AnEventThatIsOpenAgainSendsItsResultAtItsEnd) {
    const EventCalendar::Occurrence event = Open(EventDef::Ranking, firstDay);
    Enter(event.EventId, firstDay);
    Upload(event.EventId, 1, 1, firstDay);
    KeepAlive(event.End + hour);
    Upload(event.EventId, 90'000, 2, firstDay);
    EXPECT_EQ(KeepAlive(firstDay).m_playerRank, 0);
    EXPECT_EQ(Inbox(), "");
    EXPECT_EQ(KeepAlive(event.End + hour).m_playerRank, 1);
    EXPECT_EQ(Inbox(), "2 -x0|4 KorrinRingx50|");
}

TEST_F(ServerEventsTest, EachLeaguePaysMoreForEveryPlaceThanTheOneBelow) {
    std::vector<int32_t> previous(4);
    for (int64_t now = firstDay; now < firstDay + 21 * day; now += 7 * day) {
        const int32_t eventId = Open(EventDef::Ranking, now).EventId;
        const EventsFetchResponse events = m_accounts->Events().GetEvents(Player, now);
        const EventDef& league = *std::ranges::find(events.m_events, eventId, &EventDef::m_eventId);
        for (std::size_t i = 0; i < previous.size(); ++i) {
            const int32_t quantity = league.m_rewards.at(i).m_rewardList.at(0).m_quantity;
            EXPECT_GT(quantity, std::exchange(previous[i], quantity));
        }
        Enter(eventId, now);
        Upload(eventId, 1'000'000, now, now);
        KeepAlive(m_content.Events.Find(eventId)->End + hour);
    }
    EXPECT_EQ(Inbox(), "2 -x0|4 KorrinRingx50|2 -x0|4 KorrinRingx55|2 -x0|4 KorrinRingx60|");
}

TEST_F(ServerEventsTest, AmongEqualScoresTheLeaderboardShowsThePlaceThatIsPaid) {
    const int64_t now = firstDay + 30 * hour;
    const auto events = m_content.Events.ListedAt(now);
    const auto storm = std::ranges::find_if(events, [now](const EventCalendar::Occurrence& event) {
        return event.Variant->m_scoringStat == "hit_vorbek" && event.StateAt(now) == EventDef::Open;
    });
    ASSERT_NE(storm, events.end());
    EventLeaderboard board;
    const auto placeAt = [&](int64_t time) {
        std::vector<EventLeaderboardEntry> rows = *Data(storm->EventId, time).m_entries;
        const int64_t player = ServerDispatch::SafeLocalPlayerID();
        std::ranges::find(rows, Player, &EventLeaderboardEntry::m_playerId)->m_playerId = player;
        board.CreateFromServerData(rows, 0);
        return board.GetRanking(player);
    };
    Enter(storm->EventId, now);
    EXPECT_EQ(placeAt(storm->Start), 20) << "nobody has hit him yet";
    placeAt(storm->End);
    const int64_t tenth = board.GetUserScore(9); // the last one with a reward
    board.UpdateScore(ServerDispatch::SafeLocalPlayerID(), tenth, {});
    EXPECT_EQ(board.GetRanking(ServerDispatch::SafeLocalPlayerID()), 10) << "before the upload";
    Upload(storm->EventId, tenth, 1, now);
    EXPECT_EQ(placeAt(storm->End), 10);
    KeepAlive(storm->End + hour);
    EXPECT_TRUE(Inbox().ends_with("4 GoldBoxx1|")) << Inbox();
}

TEST_F(ServerEventsTest, TheHighestLeaguePromisesNoRise) {
    int64_t now = firstDay;
    const auto league = [&] {
        const int32_t eventId = Open(EventDef::Ranking, now).EventId;
        Enter(eventId, now);
        const EventsFetchResponse events = m_accounts->Events().GetEvents(Player, now);
        const std::string& info = std::ranges::find(events.m_events, eventId, &EventDef::m_eventId)->m_info;
        return std::pair(info.find("升段") != std::string::npos, Data(eventId, now).m_rankUpThreshold);
    };
    EXPECT_EQ(league(), std::pair(true, 4));
    for (int week = 0; week < ServerEvents::HighestLeague; ++week, now += 7 * day) {
        const EventCalendar::Occurrence event = Open(EventDef::Ranking, now);
        Enter(event.EventId, now);
        Upload(event.EventId, 100'000'000, week + 1, now);
        KeepAlive(event.End + hour);
    }
    EXPECT_EQ(league(), std::pair(false, 0));
}

TEST_F(ServerEventsTest, APromotionAlsoCountsInTheNextWeekIfThePlayerHasAlreadyEnteredIt) {
    const EventCalendar::Occurrence last = Open(EventDef::Ranking, firstDay);
    Enter(last.EventId, firstDay);
    Upload(last.EventId, 1'000'000, 1, firstDay);
    const int32_t next = Open(EventDef::Ranking, last.End).EventId;
    Enter(next, last.End);
    const auto leagueIn = [&](int32_t eventId) {
        return Data(eventId, last.End + hour).m_entries->back().m_playerRating;
    };
    EXPECT_EQ(leagueIn(next), 0);
    EXPECT_EQ(KeepAlive(last.End + hour).m_playerRank, 1);
    EXPECT_EQ(leagueIn(next), 1);
    EXPECT_EQ(leagueIn(last.EventId), 0) << "a result does not change any more";
}

TEST_F(ServerEventsTest, TheRivalsStayTheSameAndNeverLoseScore) {
    const EventCalendar::Occurrence event = Open(EventDef::Ranking, firstDay);
    EXPECT_FALSE(Data(event.EventId, event.Start).m_entries) << "only a player who has entered has rivals";
    Enter(event.EventId, event.Start);
    std::map<int64_t, int64_t> scores;
    for (int64_t now = event.Start; now <= event.End + day; now += 6 * hour) {
        const EventData data = Data(event.EventId, now);
        for (const EventLeaderboardEntry& rival : *data.m_entries) {
            int64_t& score = scores[rival.m_playerId];
            EXPECT_GE(rival.m_score, score);
            score = rival.m_score;
        }
        EXPECT_EQ(scores.size(), data.m_entries->size());
    }
}

TEST_F(ServerEventsTest, AGlobalEventPaysForTheSharedProgressAndForThePlayersBand) {
    const EventCalendar::Occurrence event = Open(EventDef::Global, firstDay);
    Enter(event.EventId, event.Start);
    const int64_t now = event.Start + 5 * day;
    Upload(event.EventId, 60'000, 1, now);
    const EventData data = Data(event.EventId, now);
    EXPECT_GT(data.m_eventGlobalProgress, 5'000'000);
    EXPECT_GT(data.m_eventGlobalProgressVelocity, 0);
    EXPECT_EQ(Inbox(), "3 GoldRingx300|");
    // The client finds the band of the global progress.
    const auto band = std::ranges::find_if(*data.m_segments, [&](const EventSegmentEntry& segment) {
        return segment.m_score <= data.m_eventGlobalProgress;
    });
    ASSERT_NE(band, data.m_segments->end());
    EXPECT_EQ(band->m_percent, 10);

    KeepAlive(event.End + hour);
    EXPECT_EQ(Inbox(), "3 GoldRingx300|3 SilverBoxx2|3 GoldBoxx1|4 KorrinRingx30|");
    Upload(event.EventId, 100'000, 2, event.End + hour); // a late run lifts the player into a better band
    EXPECT_EQ(Inbox(), "3 GoldRingx300|3 SilverBoxx2|3 GoldBoxx1|4 KorrinRingx30|4 KorrinRingx30|");
}

TEST(EventCalendarTest, ReportsWhereAFileIsWrong) {
    const TestFolder folder;
    const std::string good = "id='1' class='Daily' period='24' length='24'";
    const std::pair<std::string, std::string> cases[] = {
        {"<event id='32' class='Daily' period='24' length='24'/>", "id"},
        {"<event " + good + "/><event " + good + "/>", "id"},
        {"<event id='1' class='Weekly' period='24' length='24'/>", "Weekly"},
        {"<event id='1' class='Daily' period='24' length='25'/>", "length"},
        {"<event id='1' class='Daily' period='0' length='0'/>", "period"},
        {"<event " + good + "><progressReward at='5' product='GoldRing'/></event>", "quantity"},
        {"<event " + good + "><rivals count='5'/></event>", "score"},
        {"<event " + good + " prizeGrowth='-1'/>", "league"},
        {"<event " + good + "><prize/></event>", "prize"},
    };
    for (const auto& [events, problem] : cases) {
        Files::WriteWhole(folder / "events.xml", "<server>\n" + events + "</server>");
        try {
            ServerContent::Read(folder / "events.xml");
            ADD_FAILURE() << events;
        } catch (const platform::DataError& error) {
            const std::string message = error.what();
            EXPECT_TRUE(message.find("events.xml:2") != message.npos && message.find(problem) != message.npos)
                << message;
        }
    }
}

// A second event of a class would have no banner while the first one is open.
TEST(EventCalendarTest, TheDefaultEventsOfAClassTakeTurns) {
    const ServerContent content = ServerContent::Read("", defaultEvents);
    for (int64_t now = firstDay; now < firstDay + 28 * day; now += hour) {
        std::set<std::pair<int32_t, bool>> banners;
        for (const EventCalendar::Occurrence& event : content.Events.ListedAt(now)) {
            if (event.Start > now || event.End <= now) continue;
            const int32_t type = event.Variant->m_type;
            const bool isShort = type == EventDef::Progress && event.End - event.Start < 4 * hour;
            ASSERT_TRUE(banners.emplace(type, isShort).second)
                << "Event " << event.Kind->Id << " is open together with another one of its class";
        }
    }
}

class LiveEventsTest : public SessionTest {};

TEST_F(LiveEventsTest, TheDefaultEventsOnlyNameWhatTheGameKnows) {
    Start();
    std::size_t count = 0;
    const ServerContent content = ServerContent::Read("", defaultEvents);
    for (int64_t now = firstDay; now < firstDay + 7 * day; now += 3 * hour) {
        for (const EventDef& event : content.Events.DescribeAt(now).m_events) {
            SCOPED_TRACE(event.m_title);
            ++count;
            EXPECT_TRUE(MissionManager::Instance()->FindMissionCriteria(event.m_scoringStat));
            for (const auto* rewards : {&event.m_rewards, &event.m_progressRewards})
                for (const EventRewardDef& reward : *rewards)
                    for (const RewardDef& prize : reward.m_rewardList)
                        EXPECT_TRUE(Vendor::GetProduct(prize.m_productId)) << prize.m_productId;
            for (const EventParamPair& parameter : event.m_params) {
                if (parameter.m_key != "zones") continue;
                EXPECT_TRUE(TrackResourcesManager::ZoneExists(parameter.m_value));
            }
            if (event.m_specialLineUp.empty()) continue;
            EXPECT_NE(CharacterDefines::GetCharacterTypeFromString(event.m_specialLineUp),
                      CharacterDefines::Type::None);
        }
    }
    EXPECT_GT(count, 30);
}

TEST_F(LiveEventsTest, AnEventStartsOnTimeBetweenTwoKeepAlives) {
    using namespace std::chrono_literals;
    OfferEvents();
    Start();
    RunUntil([] { return EventsController::GetNumEvents() > 0; });
    std::shared_ptr<Event> event; // the next one that has not started
    for (int32_t i = 0; i < EventsController::GetNumEvents(); ++i) {
        const std::shared_ptr<Event> other = EventsController::GetEvent(i);
        if (other->TimeUntilStart() > 0s && (!event || other->TimeUntilStart() < event->TimeUntilStart()))
            event = other;
    }
    ASSERT_TRUE(event);
    PassTime(event->TimeUntilStart() - 30min);
    RunFor(3); // the keep-alive is due
    EXPECT_FALSE(event->HasStarted());
    PassTime(30min);
    EXPECT_TRUE(event->HasStarted());
}

TEST_F(LiveEventsTest, AKeepAliveDuringTheFirstFetchLeavesTheEventsMarkedAsNew) {
    OfferEvents();
    Launch();
    RunUntil([] { return ServerDispatch::IsServerOnline(); });
    ASSERT_EQ(EventsController::GetNumEvents(), 0);
    KeepAliveResponse answer;
    answer.m_eventsHash = "new";
    ServerDispatchEvents::Instance()->OnKeepAlive(answer);
    RunFor(1);
    EXPECT_GT(EventsController::GetNewEventCount(), 0);
}

TEST_F(LiveEventsTest, ARunsScoreBringsARewardToTheInbox) {
    OfferEvents();
    Start();
    RunUntil([] { return !ServerDispatchEvents::Instance()->EventDefinitions().empty(); });
    const ServerContent content = ServerContent::Read("", defaultEvents);
    const int64_t now = platform::Time::UtcNow().ToUnixMilliseconds();
    int32_t eventId = 0;
    for (const EventCalendar::Occurrence& event : content.Events.ListedAt(now))
        if (event.Variant->m_type == EventDef::Daily && event.Start <= now && event.End > now)
            eventId = event.EventId;
    ServerDispatchEvents::Instance()->EnterEvent(eventId);
    RunFor(1);

    PlayerStateWriter writer("The test's run");
    writer.AttachEventScoreData({.m_eventId = eventId, .m_score = 20});
    writer.PlayerState.AddRings(1);
    writer.Dispose();
    RunUntil([] { return InboxManager::NumItems() == 1; });
    const InboxManager::InboxItem gift = InboxManager::GetItem(0);
    EXPECT_EQ(gift.GetTitleString(), "今日速递");
    const int32_t rings = Rings();
    EXPECT_TRUE(InboxManager::ClaimPrize(gift));
    EXPECT_EQ(Rings(), rings + 1000);
}

TEST_F(LiveEventsTest, TheResultOfARunSurvivesARestartAlsoWithoutTheServer) {
    using Kind = EventDefinition::Classification;
    const auto findLeague = [] {
        std::shared_ptr<Event> league;
        for (const std::shared_ptr<Event>& event : EventsController::GetVisibleEvents())
            if (event->EventClassification() == Kind::Ranking) league = event;
        return league;
    };
    const auto describe = [](const Event& event) {
        int32_t position = 0, total = 0;
        event.LocalPlayerRanking(position, total);
        return Format("{0} {1} {2} {3}", event.PlayerProgress(), event.GetLocalPlayerScore(), position,
                      total);
    };
    OfferEvents();
    Start();
    RunUntil([&] { return findLeague() != nullptr; });
    const std::shared_ptr<Event> league = findLeague();
    ServerDispatchEvents::Instance()->EnterEvent(league->EventId());
    RunFor(1);
    StartEventRun(league);
    RunFor(3);
    Team::RunningCharacter()->KillPlayer();
    RunUntil([] { return !GameFlow::RunInProgress() && IsSynchronised(); });
    RunFor(1);
    const std::string result = describe(*league);
    EXPECT_GT(league->GetLocalPlayerScore(), 0);
    EXPECT_EQ(league->GetLocalPlayerScore(), league->PlayerProgress());

    for (const bool isOnline : {true, false}) {
        SCOPED_TRACE(isOnline);
        if (!isOnline) SetSetting("gameServer.host", "none");
        Restart();
        ASSERT_TRUE(findLeague());
        EXPECT_EQ(describe(*findLeague()), result) << "from the save";
        RunFor(3);
        EXPECT_EQ(describe(*findLeague()), result);
        EXPECT_TRUE(EventsController::HasEnteredEvent(findLeague()->EventId()));
    }
}

// A daily event from midnight to half past twelve. Every run earns all its prizes.
const char* const dailyRace = R"(<server>
    <event id="1" class="Progress" period="24" length="12.5" title="Race" info="{0}" criterion="distance">
        <progressReward at="1" product="GoldRing" quantity="150"/>
        <rankingReward at="1" product="KorrinRing" quantity="20"/>
        <rankingReward at="10" product="KorrinRing" quantity="1"/>
        <rivals count="9" lowest="1" highest="2"/>
    </event></server>)";

class RaceTest : public SessionTest {
protected:
    void StartWithRaces() {
        Files::WriteWhole(m_devices[0] / "events.xml", dailyRace);
        SetSetting("standInServer.events", m_devices[0] / "events.xml");
        Start();
    }
    static std::shared_ptr<Event> OpenRace() {
        for (int32_t i = 0; i < EventsController::GetNumEvents(); ++i) {
            const std::shared_ptr<Event> race = EventsController::GetEvent(i);
            if (race->HasStarted() && !race->HasExpired()) return race;
        }
        return nullptr;
    }
    void BeginRace() {
        using namespace std::chrono;
        const TimeSpan today = Time::UtcNow().TimeOfDay();
        if (today > 12h + 5min) PassTime(36h - today);
        RunUntil([] { return OpenRace() && IsSynchronised(); });
        ServerDispatchEvents::Instance()->EnterEvent(OpenRace()->EventId());
        RunFor(1);
        StartEventRun(OpenRace());
        RunFor(1);
    }
    void Hide(TimeSpan time) {
        SetHidden(true);
        RunFrame();
        PassTime(time);
        SetHidden(false);
    }
    // Claims the server's gifts and returns them.
    static std::string ClaimGifts() {
        std::vector<InboxManager::InboxItem> gifts;
        for (int32_t i = 0; i < InboxManager::NumItems(); ++i)
            if (InboxManager::GetItem(i).MessageID > 0) gifts.push_back(InboxManager::GetItem(i));
        std::string text;
        for (const InboxManager::InboxItem& gift : gifts) {
            EXPECT_TRUE(InboxManager::ClaimPrize(gift));
            text += Format("{0}x{1}|", gift.ProductId, gift.RewardInteger);
        }
        return text;
    }
};

TEST_F(RaceTest, ARunThatBeganInTimeEarnsTheSameHoweverLateItArrives) {
    using namespace std::chrono_literals;
    const auto die = [] { Team::RunningCharacter()->KillPlayer(); };
    const struct {
        const char* Name;
        std::function<void(TimeSpan delay)> End;
    } courses[] = {
        {"undisturbed",
         [&](TimeSpan) {
             die();
             RunUntil(IsSynchronised);
         }},
        {"hidden during the run",
         [&](TimeSpan delay) {
             Hide(delay);
             RunFor(0.5);
             die();
         }},
        {"closed during the run", [&](TimeSpan delay) { Reboot(delay); }},
        {"killed while hidden during the run",
         [&](TimeSpan delay) {
             SetHidden(true);
             RunFrame();
             PassTime(delay);
             RestartAfterKill();
         }},
        {"hidden on the results page",
         [&](TimeSpan delay) {
             die();
             Hide(delay);
         }},
        {"closed on the results page",
         [&](TimeSpan delay) {
             die();
             PassTime(delay);
             Restart();
         }},
        {"killed on the results page",
         [&](TimeSpan delay) {
             die();
             PassTime(delay);
             RestartAfterKill();
         }},
        {"switched off on the results page",
         [&](TimeSpan delay) {
             die();
             Reboot(delay);
         }},
        {"offline",
         [&](TimeSpan delay) {
             SettingsFile::Override("gameServer.host", "none");
             die();
             RunFor(10);
             PassTime(delay);
             RunFor(10);
             GameServer()->ConnectGame();
         }},
    };
    SetFrameRate(20);
    StartWithRaces();
    for (const auto& [name, end] : courses) {
        for (const TimeSpan delay : {TimeSpan(40min), TimeSpan(50h)}) {
            SCOPED_TRACE(Format("{0}, {1} min", name, delay / 1min));
            BeginRace();
            end(delay);
            RunUntil(IsSynchronised, 200);
            Hide(1h); // the player looks again an hour later
            RunFor(8);
            EXPECT_EQ(ClaimGifts(), "GoldRingx150|KorrinRingx20|");
        }
    }
}

TEST_F(RaceTest, TheResultWaitsOnlyForTheScore) {
    StartWithRaces();
    BeginRace();
    SettingsFile::Override("gameServer.host", "none");
    Team::RunningCharacter()->KillPlayer();
    RunFor(10);
    for (int i = 0; i < 200; ++i) Earn(1);
    PassTime(std::chrono::hours(50));
    GameServer()->ConnectGame();
    Hide(std::chrono::hours(1));
    RunUntil([] { // the server's letters come last
        const int32_t letters = InboxManager::NumItems();
        return letters > 0 && InboxManager::GetItem(letters - 1).ProductId == "KorrinRing";
    });
    EXPECT_GE(Profile().PendingTransactionCount(), 100);
    EXPECT_EQ(ClaimGifts(), "GoldRingx150|KorrinRingx20|");
}

TEST_F(RaceTest, TheResultAlsoReachesANewDevice) {
    StartWithRaces();
    BeginRace();
    Team::RunningCharacter()->KillPlayer();
    RunUntil(IsSynchronised);
    PassTime(std::chrono::hours(50));
    Files::WriteWhole(m_devices[1] / "publisher-identity",
                      *Files::ReadWhole(DataFolder() / "publisher-identity"));
    StartOnDevice(m_devices[1]);
    RunUntil(IsSynchronised);
    RunFor(8);
    EXPECT_EQ(ClaimGifts(), "GoldRingx150|KorrinRingx20|");
}

TEST_F(RaceTest, TheResultsKeepTheScoreWhileItsUploadWaits) {
    using namespace std::chrono_literals;
    StartWithRaces();
    BeginRace();
    const std::shared_ptr<Event> race = EventsController::EnrolledEvent();
    Team::RunningCharacter()->KillPlayer();
    const int64_t score = race->PlayerProgress();
    EXPECT_GT(score, 0);
    Hide(40min);
    for (int frame = 0; frame < 300; ++frame) {
        RunFrame();
        ASSERT_EQ(race->PlayerProgress(), score) << frame;
        ASSERT_EQ(race->GetLocalPlayerScore(), score) << frame;
    }
    EXPECT_TRUE(Shows("全部完成！奖励在信箱领取。")) << ScreenText();
    EXPECT_FALSE(Shows("已经送到")) << ScreenText();
}

} // namespace
