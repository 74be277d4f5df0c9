#pragma once

#include "store/events/Event.h"
#include "ui/binding/PropertyReference.h"
#include "ui/pages/MenuPage.h"

namespace platform {
class Image;
class ScrollView;
class Text;
} // namespace platform

namespace Zephrun {

class EventInfoThemeUpdater;
class EventPrizebox;
class EventProgress;
struct EventDataResponse;
class LeaderboardUIController;

// The page "Events_Info". It shows one live event with its prizes, the player's progress or the leaderboard,
// and starts the event's runs.
class EventInfo : public MenuPage {
    REFLECTED
public:
    // Null unless the page is loaded.
    static EventInfo* Instance() { return s_instance.Get(); }

    // The event that the page shows. Null for the event whose run has just ended.
    static const std::shared_ptr<Zephrun::Event>& Event() { return s_myEvent(); }
    static void SetEvent(std::shared_ptr<Zephrun::Event> event) { s_myEvent() = std::move(event); }
    // That event, or the one whose run has just ended. Null if there is neither.
    static std::shared_ptr<Zephrun::Event> ShownEvent();

    void Show(const Value& parameters) override;
    void Hide() override;

    // --- For the layout ---

    // Fills the page.
    void Setup();
    // The run button. A player without enough tickets is offered some.
    void StartEvent();
    // Fills the leaderboard behind the second tab, which must be active.
    void SetupTabLeaderboard();
    // Whether a notice takes the place of the run button.
    bool IsClosed() const { return m_run && !m_run->IsActive(); }
    // Whether the player has scored. The other players of a global event do not win its rewards for them.
    static bool HasTakenPart();
    // Whether a first run would win them.
    bool IsOpenToNewcomer() const { return !HasTakenPart() && !IsClosed(); }
    // The courier that the event lends, if any.
    static CharacterDefines::Type LentRunner();
    static std::string LentRunnerName();
    static bool IsRunnerLent();
    static bool IsRunnerOwn() { return !IsRunnerLent(); }
    // The refreshes of a global event's progress since the last Setup().
    int32_t GetRefresh() const { return m_refresh; }
    float AwardGap() const { return m_awardGap; }

    // Sets the text on the object. Both may be missing.
    static void SetText(Object* object, const std::string& text);
    // How far the player's row is from the top of a ranking that has a gap before each tier of rewards.
    static float CalcPlayersRankPosition(const Zephrun::Event& event, float entryHeight, float award_gap);

protected:
    void OnCreate() override;
    void OnFrame() override;

private:
    struct State {
        std::shared_ptr<Zephrun::Event> m_event;
    };
    static std::shared_ptr<Zephrun::Event>& s_myEvent() { return platform::Engine::State<State>().m_event; }
    static inline Ref<EventInfo> s_instance;

    void Event_EventDataUpdated(const EventDataResponse& response);
    static void WarnAboutNoInternetConfirm();
    void ApplyTheme(const Zephrun::Event& event) const;
    void ShowLeague(const Zephrun::Event& event);
    void DoEventContainer(const std::shared_ptr<Zephrun::Event>& event);
    // Explains the event to players who have not taken part yet. Returns false if it has no explanation.
    bool ShowTutorial(const Zephrun::Event& event);
    void ShowRunButton(const Zephrun::Event* event);
    void ShowWhyClosed(const Zephrun::Event& event);
    void DoTabElements(const Zephrun::Event& event);
    void ShowProgress(const Ref<Object>& panel, const std::shared_ptr<Zephrun::Event>& event);
    void CreateEventRewardList(const std::shared_ptr<Zephrun::Event>& event);
    void ShowTimeLeft(const Zephrun::Event& event);

    // --- Set in the layout; each may be missing ---
    Ref<Text> m_label;
    Ref<Text> m_timeLeft;
    Ref<ScrollView> m_progressScrollPanel; // of the prize boxes; its parent has all that shows progress
    Ref<Object> m_leaderboardPanel;        // has a LeaderboardUIController
    Ref<Object> m_progress;                // the contents for each kind of event; they may be the same object
    Ref<Object> m_daily;
    Ref<Object> m_global;
    Ref<EventProgress> m_progressBar;
    Ref<Object> m_run;
    Ref<Text> m_closedText; // in place of the run button
    Ref<Object> m_tutorialContent;
    Ref<Text> m_topTutorialText;
    Ref<Text> m_bottomTutorialText;
    Ref<Object> m_eventRewardPrefab; // has an EventPrizebox
    Ref<Object> m_eventRewardParent;
    Ref<Image> m_leagueRankIcon;
    Ref<Image> m_topPrizeImage;
    Ref<Text> m_tabProgressText;
    Ref<LeaderboardUIController> m_tabUILeaderboard;
    Ref<EventInfoThemeUpdater> m_themeUpdater; // by default the one beside this component

    PropertyReference m_runCost;
    PropertyReference m_leagueRank; // whether the league is shown
    PropertyReference m_leagueRankText;
    PropertyReference m_toggleLeaderboardButton;
    PropertyReference m_topContentProgress;
    PropertyReference m_topContentRanking;
    PropertyReference m_topContentRankingText;
    PropertyReference m_tabProgressEvent;
    PropertyReference m_tabProgressInfo;
    PropertyReference m_tabGlobalEvent;
    PropertyReference m_tabGlobalInfo;
    EventList m_OnOutOfTickets; // raised when a run takes the last tickets
    EventList m_onShowAfterRun; // the page follows the results, where the player expects the way on
    float m_awardGap = 32;

    std::vector<Ref<EventPrizebox>> m_eventRewardList;
    std::shared_ptr<Zephrun::Event> m_lastEventProcessed; // whose rewards are in the list
    float m_refreshTime = 0;                              // seconds until the next refresh
    int32_t m_refresh = 0;
    int64_t m_shownSeconds = 0;               // of the countdown
    LanguageStringIdentifier m_shownReason{}; // why the player cannot run
};

} // namespace Zephrun
