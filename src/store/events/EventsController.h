#pragma once

#include "core/systems/MonoSingleton.h"
#include "shell/text/LanguageStringIdentifierFwd.h"
#include "store/events/Event.h"

namespace Zephrun {

class PlayerState;
class PQPropertyList;

// Owns the live events. It keeps them in step with the server, selects those that the pages show, and starts
// their runs. The static functions treat a missing controller as one without events.
class EventsController : public MonoSingleton<EventsController> {
    REFLECTED
public:
    using Classification = EventDefinition::Classification;
    using EventList = std::vector<std::shared_ptr<Event>>;

    static constexpr int32_t MaxLeagues = 7;
    static constexpr int32_t MaxDivsPerLeague = 3;
    static constexpr int32_t MaxRankIcons = MaxLeagues * MaxDivsPerLeague;

    // The name and the icon of one league rank.
    struct RankDisplayData {
        REFLECTED_RECORD
        std::shared_ptr<platform::Picture> m_sprite;
        LanguageStringIdentifier m_stringId{};
        int32_t m_level = 0; // the division within the league
    };

    // The reminders for one kind of event. A window limits the local hours at which a reminder may come, and
    // only applies if its minimum is below its maximum.
    struct NotificationControl {
        struct Reminder {
            bool Send = false;
            float OffsetInHours = 0; // from the event's end
            float MinLocalRestrictedTime = 0;
            float MaxLocalRestrictedTime = 0;
            LanguageStringIdentifier TextId{}; // None for the default text
        };

        EventDefinition::Classification EventClassification;
        bool IsMiniProgress = false; // of a progress event
        Reminder Start;              // not sent by this edition
        Reminder AboutToEnd;
        Reminder Finished;
    };

    // --- The list ---

    static int32_t GetNumEvents() { return static_cast<int32_t>(Events().size()); }
    // The event whose run has just ended for a negative index, and null for an index past the end.
    static std::shared_ptr<Event> GetEvent(int32_t index);
    static std::shared_ptr<Event> FindEvent(int32_t eventId);
    static std::shared_ptr<Event> FindEvent(const EventDefinition& definition) {
        return FindEvent(definition.EventId());
    }
    static bool HasEvent(int32_t eventId) { return FindEvent(eventId) != nullptr; }
    // Whether an event of this kind has not expired yet.
    static bool HasActiveEvents(Classification classification);
    // The events that the last update of the definitions has added.
    static int32_t GetNewEventCount() { return NotNull() ? Instance()->m_newEvents : 0; }
    static void ClearNumNewEvents();

    // --- What the pages show ---

    // At most one event of each kind.
    static EventList GetVisibleEvents();
    // The visible event that ends next, else the first one, else null.
    static std::shared_ptr<Event> GetEventForLandingScreenEventButton();
    // The visible events that announce themselves with a dialog.
    static EventList GetEventListWithInterstitial();
    static std::shared_ptr<Event> GetEventWithInterstitial();
    static std::shared_ptr<Event> GetEventWithInterstitialById(std::string_view contentId);
    // The name of a league and the division within it, for a rank of 0 or more.
    static std::string GetEventRankString(int32_t rank);
    // The league icon of a rank from 0 to 20, or null.
    static std::shared_ptr<platform::Picture> RankSprite(int32_t rank);

    // --- The player ---

    // Whether the player has taken part in the event.
    static bool HasEnteredEvent(int32_t eventId);
    static bool HasEverEnteredEvent() { return FirstEventPlayTime() != DateTime(); }
    static DateTime FirstEventPlayTime(); // the start of the year 1 if the player never has
    // Set from the moment the player starts an event's run until its end.
    static const std::shared_ptr<Event>& EnrolledEvent();
    static bool HasEnrolledEvent() { return EnrolledEvent() != nullptr; }
    static const std::string& GetEnrolledEventTitle(); // empty without an event

    // --- Runs ---

    // Call this inside the open transaction that also pays for the run.
    static void StartEventRun(const std::shared_ptr<Event>& runEvent);
    // The event of the current or the last event run.
    static std::shared_ptr<Event> LastActiveEvent() {
        return NotNull() ? Instance()->m_lastActiveEvent : nullptr;
    }
    // The event whose run has just ended; null again when the next run starts.
    static std::shared_ptr<Event> EventRunEnded() {
        return NotNull() ? Instance()->m_eventRunEnded : nullptr;
    }
    static std::shared_ptr<Event> GetLastEventRun() { return EventRunEnded(); }
    // For the events themselves.
    static void SetLastActiveEvent(std::shared_ptr<Event> event);
    static void SetEventRunEnded(std::shared_ptr<Event> event);

    // --- Refreshing ---

    // Fetches the players' results, unless that happened in the last minutes.
    static void RefreshEvents();
    static void FirstTimeRefresh();
    // Fetches one event's results after `delay` seconds of being online.
    static void DelayedRefreshEventData(int32_t eventId, float delay, bool forceKeepAlive);
    // How often an open page of the events asks for fresh results, in seconds.
    static float EventRefreshTime() { return NotNull() ? Instance()->m_eventRefreshTime : 128; }
    // The remaining seconds at which a page warns that the event ends.
    static float EventHurryUpWarningTime() { return NotNull() ? Instance()->m_eventHurryUpWarningTime : 128; }
    static float MiniProgressEventThresholdTimeInHours() {
        return NotNull() ? Instance()->m_miniProgressEventThresholdInHours : 4;
    }
    float EventNotificationThresholdInHours() const { return m_eventNotificationThresholdInHours; }

    // Another player has logged in. Forgets what the previous one has reached in the events.
    static void OnAccountChange();

    // --- Reminders ---

    // Set when an event that the player has entered ends.
    static bool AskToEnableEventFinishNotification() {
        return NotNull() && Instance()->m_askToEnableEventFinishNotification;
    }
    static void SetAskToEnableEventFinishNotification(bool ask);
    static const NotificationControl* GetNotificationControl(Classification classification,
                                                             bool miniProgress);
    // New players get no reminders in the first hours after their first event.
    static bool AllowNotification(DateTime time);

protected:
    void OnStart() override;
    void OnFrame() override;
    void OnSuspend(bool suspended) override;

private:
    struct RefreshEventData {
        float m_timeLeft; // seconds
        int32_t m_eventId;
        bool m_forceKeepAlive;
    };

    void Event_StartRunning() { m_eventRunEnded = nullptr; }
    void Event_CutsceneFinished();
    void Event_EventDefinitionsUpdated();
    void Event_EventDataUpdated(const EventDataResponse& response);
    void Event_EventPlayerRankChanged();
    // A downloaded profile may list other entered events.
    void Event_PlayerStateLoadComplete(const PlayerState&) { m_refreshEvents = true; }
    void Event_OnInboxMessagesHasNewMessage();
    void Event_OnInboxMessagesFetched() { ProcessServerDispatchMessages(0); }
    void Event_OnPropertyStoreSave(PQPropertyList& propertyList);
    void Event_OnPropertyStoreLoad(PQPropertyList& propertyList);

    static const EventList& Events();

    void RefreshData();
    void CountDownDelayedRefreshes();
    void PlanNotifications() const;
    void ApplyEventData(Event& event, const EventData& data);
    // Handles the messages about events from this position on.
    void ProcessServerDispatchMessages(int32_t startIndex);
    // Returns true if the message need not be processed again.
    static bool ProcessRewardMessage(Event& event, int32_t messageType, const std::string& productId);
    void SortEvents();
    void LoadEventBannerImage(Event& event) const;
    static void RefreshEventBanners();
    EventList VisibleEventsBySlot() const;
    EventList VisibleEventsByKind() const;
    // The hours limit the duration; 0 is no limit. An expired event stays visible for `showExpireTime` hours.
    std::shared_ptr<Event> FindVisibleEventbyType(Classification classification, float minDuration,
                                                  float maxDuration, float showExpireTime) const;

    float m_eventRefreshTime = 128;
    float m_eventHurryUpWarningTime = 128;
    float m_eventNotificationThresholdInHours = 24;
    float m_miniProgressEventDisplayFinishedTimeInHours = 10.0f / 60;
    float m_miniProgressEventThresholdInHours = 4;
    float m_maxiProgressEventDisplayFinishedTimeInHours = 4;
    float m_timeAfterFirstEventUntilNotificationsAllowed = 4; // hours
    bool m_useDisplaySlotsFromServer = false;
    std::vector<RankDisplayData> m_rankDisplayData; // one for each rank
    std::vector<std::shared_ptr<platform::Picture>> m_bannerSprites;

    EventList m_events; // in the order in which the pages list them
    std::vector<RefreshEventData> m_delayedRefreshEvents;
    std::vector<int64_t> m_processedMessages;
    std::shared_ptr<Event> m_eventRunEnded;
    std::shared_ptr<Event> m_lastActiveEvent;
    int32_t m_newEvents = 0;
    int32_t m_startedEvents = 0; // in the list
    bool m_refreshEvents = false;
    bool m_firstRefreshComplete = false;
    bool m_refreshNotifications = false;
    bool m_askToEnableEventFinishNotification = false;
    std::optional<TimeSpan> m_lastRefresh; // of the last request, in Time::Uptime()
};

} // namespace Zephrun
