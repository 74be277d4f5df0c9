/*
 * Checks when the game may open a dialog by itself, and what follows when it does. The rules are
 * InterstitialTriggerController components in the interface scene; a test can add its own before
 * the game starts. StartAfterTutorial() brings the player to the phase in which pop-ups are
 * possible and sets the run counters to zero. After that, CountRuns() stands in for playing, and
 * TryToShow() asks whether a dialog opens. The first tests examine single conditions, and the
 * later ones the game's own rules over many runs, days and restarts.
 */
#include "platform/files/Files.h"
#include "platform/text/Format.h"
#include "presentation/tutorial/FTUEManager.h"
#include "profile/PlayerStateWriter.h"
#include "profile/PlayerStats.h"
#include "profile/inbox/InboxManager.h"
#include "server/friends/BXPluginSocial.h"
#include "store/events/EventsController.h"
#include "store/notifications/NotificationManager.h"
#include "tests/GameTest.h"
#include "ui/popups/InterstitialTriggerController.h"
#include "ui/stacks/DialogSystem.h"
#include "ui/stacks/MenuSystem.h"

namespace Zephrun {
namespace {

class PopupRules : public GameTest {
protected:
    // Adds rules to the game's own. Call this before Start().
    void AddRules(const std::string& rules) {
        std::string scene = Files::ReadText(GameHost::FindData() / "scenes/s_gui.xml").value();
        // The search runs backwards to find the closing tag of the scene, so the new object
        // becomes its last child.
        scene.insert(scene.rfind("</scene>"), "<object>" + rules + "</object>");
        ReplaceData("scenes/s_gui.xml", scene);
    }
    // Starts with a player who has reached the events. Before, there are no pop-ups.
    void StartAfterTutorial() {
        Start();
        // Counts a run as a side effect, which is one reason why the counters are reset below.
        EXPECT_EQ(RunsBeforeDialogs(1), std::vector<int>());
        FTUEManager::CompletePhase(FTUEManager::Phase::FTUE_Events, true);
        // Both counters go to zero so that a test can reason in exact numbers: after CountRuns(10)
        // the player has 10 runs in the session and 10 in total.
        PlayerStats::Instance()->ResetStat(PlayerStats::Stat::NumberOfRuns_Session);
        PlayerStats::Instance()->ResetStat(PlayerStats::Stat::NumberOfRuns_TotalProfile);
    }
    static bool TryToShow(std::string_view id) { return InterstitialTriggerController::TryToShowDialog(id); }
    static void CountRuns(int count) {
        // Raises the general statistic, from which both the session's and the profile's number of
        // runs follow.
        PlayerStats::IncreaseStatBy(PlayerStats::GenericStat::NumberOfRuns, count);
    }
    // Plays this many runs, and returns after which ones a dialog opens.
    static std::vector<int> RunsBeforeDialogs(int count) {
        std::vector<int> runs;
        for (int run = 1; run <= count; ++run) {
            CountRuns(1);
            // No id is given, so this asks whether some dialog opens and not whether a particular
            // one does.
            if (TryToShow({})) runs.push_back(run);
        }
        return runs;
    }
    void Show(std::string_view id, DialogPageIdentifier page) {
        EXPECT_TRUE(TryToShow(id));
        // The dialog is not yet open when TryToShow() returns. After it has opened, the page
        // transition and one more second pass, so that a test sees the dialog at rest.
        RunUntil([&] { return DialogSystem::Instance()->IsPageOpen(page); });
        WaitForPages();
        RunFor(1);
    }
};

TEST_F(PopupRules, ShowADialogOnlyWhenAllConditionsHold) {
    // The three texts in the middle are the stored history of the dialog. An empty one is not
    // written, as if the dialog had not been shown before.
    struct Case {
        std::string_view Rule;
        std::string_view LastShown;
        std::string_view TimesShown;
        std::string_view LastRun;
        bool IsShown;
    };
    // It is shortly after noon on 3 March 2027, and the player has played 10 runs, all of them now.
    const Case cases[] = {
        {"m_triggerType=''", "03/03/2027 12:00", "9", "10", true},
        {"m_triggerType='' m_killSwitch='true'", "", "", "", false},
        {"m_triggerType='' m_locationType='PageLocation'", "", "", "", false},
        {"m_triggerType='EventActive'", "", "", "", false},
        {"m_triggerType='OnceDaily'", "", "", "", true},
        {"m_triggerType='OnceDaily'", "02/03/2027 23:50", "", "", true},
        {"m_triggerType='OnceDaily'", "28/02/2027 12:00", "", "", true},
        {"m_triggerType='OnceDaily'", "31/12/2026 12:00", "", "", true},
        {"m_triggerType='OnceDaily'", "03/03/2027 00:05", "", "", false},
        {"m_triggerType='OnceDaily'", "04/03/2027 12:00", "", "", false},
        {"m_triggerType='OnceDaily'", "03/03/2037 12:00", "", "", true}, // by a wrong clock
        {"m_triggerType='OnceDaily'", "yesterday", "", "", true},
        {"m_triggerType='TimeInterval'", "", "", "", false},
        {"m_triggerType='TimeInterval' m_intervalInHours='1.5'", "03/03/2027 10:32", "", "", false},
        {"m_triggerType='TimeInterval' m_intervalInHours='1.5'", "03/03/2027 10:29", "", "", true},
        {"m_triggerType='TimeInterval' m_intervalInMinutes='30'", "03/03/2027 11:32", "", "", false},
        {"m_triggerType='TimeInterval' m_intervalInDays='2'", "01/03/2027 11:59", "", "", true},
        {"m_triggerType='TimeInterval' m_intervalInDays='2'", "03/03/2037 12:00", "", "", true},
        {"m_triggerType='NumberOfImpressions'", "", "", "", false},
        {"m_triggerType='NumberOfImpressions' m_timesToShowTotal='2'", "", "1", "", true},
        {"m_triggerType='NumberOfImpressions' m_timesToShowTotal='2'", "", "2", "", false},
        {"m_triggerType='NumberOfRuns'", "", "", "", true},
        {"m_triggerType='NumberOfRuns' m_minRunCount='11'", "", "", "", false},
        {"m_triggerType='NumberOfRuns' m_minRunCount='11' m_intervalInRuns='4'", "", "", "6", true},
        {"m_triggerType='NumberOfRuns' m_intervalInRuns='4'", "", "", "7", false},
        {"m_triggerType='DateInterval'", "", "", "", false},
        {"m_triggerType='DateInterval' m_endDate='04/03/2027 00:00'", "", "", "", true},
        {"m_triggerType='DateInterval' m_startDate='' m_endDate='04/03/2027 00:00'", "", "", "", false},
        {"m_triggerType='MinimumRunsSession' m_minRunsSession='10'", "", "", "", true},
        {"m_triggerType='MinimumRunsSession' m_minRunsSession='11'", "", "", "", false},
        {"m_triggerType='FacebookLogin'", "", "", "", true},
        {"m_triggerType='FacebookLogin' m_loginCheck='true'", "", "", "", false},
        {"m_triggerType='OnceDaily, NumberOfRuns' m_minRunCount='11'", "", "", "", false},
    };
    std::string rules =
        "<InterstitialTriggerController m_dialogId='bad date' m_locationType='AfterDailyBonus' "
        "m_triggerType='DateInterval' m_startDate='March'/>";
    for (std::size_t i = 0; i < std::size(cases); ++i) {
        // Rules without a location of their own get the common one. It must not be added to the
        // others, since XML does not allow an attribute twice in one element.
        const bool hasLocation = cases[i].Rule.find("m_locationType") != std::string_view::npos;
        // The index in the table is the id of the dialog. The second loop uses the same number to
        // store the history and to ask for the dialog.
        rules += Format("<InterstitialTriggerController m_dialogId='{0}' {1} {2}/>", i, cases[i].Rule,
                        hasLocation ? "" : "m_locationType='AfterDailyBonus'");
    }
    AddRules(rules);
    StartAfterTutorial();
    CountRuns(10);
    for (std::size_t i = 0; i < std::size(cases); ++i) {
        const std::string id = ToText(i);
        {
            NonCriticalPlayerStateWriter writer;
            const auto store = [&](const std::string& key, std::string_view value) {
                if (!value.empty()) writer.PlayerState.SetDialogManagerProperty(key + id, std::string(value));
            };
            store("DialogTimeLastShown_", cases[i].LastShown);
            store("DialogTimesShown_", cases[i].TimesShown);
            store("DialogRunLastShown_", cases[i].LastRun);
        }
        EXPECT_EQ(TryToShow(id), cases[i].IsShown) << cases[i].Rule << " " << cases[i].LastShown;
    }
    EXPECT_FALSE(TryToShow("bad date"));
    EXPECT_EQ(TakeErrors().size(), 2u);
    EXPECT_FALSE(TryToShow("no such rule"));
}

TEST_F(PopupRules, CountTheRunsOfADayThatBeginsWithTheFirstTest) {
    AddRules("<InterstitialTriggerController m_dialogId='today' m_locationType='AfterDailyBonus' "
             "m_triggerType='MinimumRunsToday, OnceSession' m_minRunsToday='3'/>");
    StartAfterTutorial();
    CountRuns(5);
    // This first test of the day fixes the starting point at 5 runs, so the dialog is due at 5 + 3
    // = 8.
    EXPECT_FALSE(TryToShow("today"));
    Restart();
    const int64_t runs = PlayerStats::GetStat(PlayerStats::Stat::NumberOfRuns_TotalProfile);
    // Brings the total to 7 whatever it was after the restart, which is two runs since the
    // starting point and one too few. The starting point must have survived the restart.
    CountRuns(static_cast<int>(7 - runs));
    EXPECT_FALSE(TryToShow("today"));
    CountRuns(1);
    EXPECT_TRUE(TryToShow("today"));
    EXPECT_FALSE(TryToShow("today")) << "once in a session";
}

TEST_F(PopupRules, NeverBuryThePlayer) {
    StartAfterTutorial();
    EXPECT_EQ(RunsBeforeDialogs(9), std::vector<int>()) << "a new player";
    // Makes the player experienced. The session's statistics then start again, as if the game had
    // just been opened.
    CountRuns(100);
    PlayerStats::Instance()->ResetStatsPerSession();
    const std::vector<int> runs = RunsBeforeDialogs(30);
    // The limits work in both directions: the game has to show something in 30 runs, but at most
    // three dialogs, with no two in successive runs.
    EXPECT_GE(runs.size(), 2u);
    EXPECT_LE(runs.size(), 3u);
    for (std::size_t i = 1; i < runs.size(); ++i) EXPECT_GE(runs[i] - runs[i - 1], 2);
}

TEST_F(PopupRules, AnEventInWhichThePlayerHasRunLeavesTheInvitationToTheNextOne) {
    // The name serves as the title and as the content id, by which the rule of the same name finds
    // its event.
    const auto event = [](int id, std::string_view kind, std::string_view name, int priority) {
        return Format(
            "<event id='{0}' class='{1}' period='48' length='48' title='{2}' info='' criterion='score' "
            "cost='1'>"
            "<parameter key='showinterstitial' value='true'/><parameter key='contentid' value='{2}'/>"
            "<parameter key='priority' value='{3}'/></event>",
            id, kind, name, priority);
    };
    const TestFolder folder;
    Files::WriteWhole(folder / "events.xml", "<server>" + event(1, "Progress", "first", 5) +
                                                 event(2, "Ranking", "second", 2) + "</server>");
    SetSetting("standInServer.events", folder / "events.xml");
    AddRules("<InterstitialTriggerController m_dialogId='first' m_locationType='AfterDailyBonus' "
             "m_triggerType='EventActive'/>"
             "<InterstitialTriggerController m_dialogId='second' m_locationType='AfterDailyBonus' "
             "m_triggerType='EventActive'/>");
    StartAfterTutorial();
    TapAndWait("start"); // every new page checks which event may announce itself
    RunUntil([] { return EventsController::GetNumEvents() == 2; });
    // The first event has priority 5 and the second has 2. As long as the player has not run in
    // the first, it keeps the second one's invitation back.
    EXPECT_FALSE(TryToShow("second"));
    PlayerStateWriter writer("A run in the first event");
    writer.PlayerState.AddEnteredEvent(EventsController::GetEventWithInterstitialById("first")->EventId());
    // Ends the writer here, before the next page checks the events. Otherwise it would live until
    // the end of the test.
    writer.Dispose();
    TapAndWait("settings");
    EXPECT_FALSE(TryToShow("first"));
    EXPECT_TRUE(TryToShow("second"));
}

TEST_F(PopupRules, TheInvitationLogsInAndLeadsToTheReward) {
    using enum DialogPageIdentifier;
    StartAfterTutorial();
    CountRuns(30);
    Show("facebook_login_advert", facebook_login_advert);
    EXPECT_EQ(CountAllocations(1), 0);
    Photograph("build/facebook_login_advert.png");
    Tap("login");
    RunUntil([] { return DialogSystem::Instance()->CurrentPageID() == facebook_login_confirm; });
    WaitForPages();
    // The confirmation has to replace the invitation, not lie on top of it.
    EXPECT_FALSE(DialogSystem::Instance()->IsPageOpen(facebook_login_advert));
    TapAndWait("close"); // which claims the reward
    EXPECT_TRUE(DialogSystem::Instance()->Empty());
    // Compares the product id of each item in the inbox. Exactly one box means that the reward was
    // neither lost nor given twice.
    EXPECT_EQ(std::ranges::count(PlayerState::Instance()->LocalInboxItems, "FacebookBox",
                                 &InboxManager::InboxItem::ProductId),
              1);
    CountRuns(100);
    EXPECT_FALSE(TryToShow("facebook_login_advert")) << "the player is logged in";

    // There is no second reward, so the invitation must not promise one.
    BXPluginSocial::Logout();
    // Opens the page directly, since this part is about its text and not about the rule.
    DialogSystem::Instance()->ShowPage(facebook_login_advert);
    RunFor(1);
    Photograph("build/facebook_login_advert_again.png");
    EXPECT_EQ(ScreenText().find("奖励"), std::string::npos);
    BackAndWait();
    EXPECT_TRUE(DialogSystem::Instance()->Empty());
}

TEST_F(PopupRules, OfferTheBundleNoMoreOnceItIsBought) {
    SetSetting("publisher.payment", "yes");
    StartAfterTutorial();
    int offers = 0;
    for (int day = 0; day < 10; ++day) {
        CountRuns(30);
        // Goes on until no further dialog opens, as several may be due on the same day.
        while (TryToShow({})) {
            RunFor(0.5);
            WaitForPages();
            // Each appearance is counted, but the purchase happens at the first one. A later
            // appearance would make the final count 2.
            if (Shows("超值礼包") && ++offers == 1) TapAndWait("buy");
            BackAndWait();
        }
        // The next day gives rules that depend on the date a new chance, so the bundle has many
        // opportunities to come back.
        PassTime(std::chrono::days(1));
    }
    EXPECT_EQ(offers, 1);
}

TEST_F(PopupRules, OpenTheOffer) {
    StartAfterTutorial();
    CountRuns(30);
    Show("targetted_offer", DialogPageIdentifier::targetted_offer);
    BackAndWait();
    EXPECT_TRUE(DialogSystem::Instance()->Empty());
}

TEST_F(PopupRules, TheNewFeaturesAreShownOnceToThosePlayersWhoKnewTheGameWithoutThem) {
    StartAfterTutorial();
    CountRuns(50);
    EXPECT_FALSE(TryToShow("new_features_1")) << "the player began after the update";

    std::string scene = Files::ReadText(GameHost::FindData() / "scenes/s_gui.xml").value();
    const std::string_view date = "m_updateDate=\"";
    // Overwrites the ten characters of the date after the opening quotation mark. With an update
    // dated after the player's first day, the same player now counts as one who knew the game
    // before.
    scene.replace(scene.find(date) + date.size(), 10, "04/03/2027"); // tomorrow
    ReplaceData("scenes/s_gui.xml", scene);
    // The changed scene takes effect when the game starts again.
    Restart();
    CountRuns(1);
    Show("new_features_1", DialogPageIdentifier::new_features);
    EXPECT_EQ(CountAllocations(1), 0);
    Photograph("build/new_features.png");
    TapAndWait("close");
    EXPECT_TRUE(DialogSystem::Instance()->Empty());
    // A new session and 50 more runs must not bring the dialog back, so its display has to be
    // remembered beyond the restart.
    Restart();
    CountRuns(50);
    EXPECT_FALSE(TryToShow("new_features_1"));
}

TEST_F(PopupRules, OpenOneDialogAtMostOnAReturnToTheLandingPage) {
    StartAfterTutorial();
    NotificationManager::Instance()->NotificationResult(false); // the question about reminders has priority
    TapAndWait("start");
    CountRuns(100);
    // The 100 runs remain in the player's total, but the session begins at zero.
    PlayerStats::Instance()->ResetStat(PlayerStats::Stat::NumberOfRuns_Session);
    std::vector<std::string> dialogs;
    for (int run = 0; run < 12; ++run) {
        // Going to the inbox and back makes a return to the landing page, which is the moment at
        // which a dialog may open.
        MenuSystem::Instance()->MoveToPage(MenuPageIdentifier::inbox);
        WaitForPages();
        BackAndWait();
        RunFor(0.5);
        WaitForPages();
        if (const DialogPage* dialog = DialogSystem::Instance()->CurrentPage()) {
            dialogs.push_back(dialog->Identifier());
            DialogSystem::Instance()->CloseCurrentPage();
            WaitForPages();
            // Closing the dialog must not bring up a second one on the same return.
            EXPECT_TRUE(DialogSystem::Instance()->Empty()) << dialogs.back();
        }
        CountRuns(1);
    }
    // Twelve returns are enough for both of these to appear, and neither may appear twice.
    for (const char* rule : {"targetted_offer", "facebook_login_advert"})
        EXPECT_EQ(std::ranges::count(dialogs, rule), 1) << rule;
}

} // namespace
} // namespace Zephrun
