#include "platform/files/Files.h"
#include "platform/json/RecordJson.h"
#include "platform/log/Console.h"
#include "platform/text/Format.h"
#include "profile/PlayerStateManager.h"
#include "profile/PlayerStateWriter.h"
#include "profile/PlayerStats.h"
#include "publisher/legal/LegalRecords.h"
#include "standins/server/ServerContent.h"
#include "store/notifications/DeepLinkingUtilities.h"
#include "store/notifications/NotificationScheduler.h"
#include "store/tickets/TicketManager.h"
#include "store/vip/VipManager.h"
#include "tests/EventFixtures.h"
#include "tests/GameTest.h"
#include "tests/TimeZone.h"
#include "ui/stacks/DialogSystem.h"
#include "ui/stacks/MenuSystem.h"

namespace Zephrun {
namespace {

using namespace std::chrono_literals;
using Type = NotificationManager::NotificationType;

class RemindersTest : public GameTest {
protected:
    RemindersTest() {
        m_listener = Console::AddListener([this](std::string_view text, std::string_view, Console::Kind) {
            if (const std::size_t start = text.find("Reminder "); start != text.npos)
                m_reminders.emplace_back(text.substr(start + 9));
        });
    }
    ~RemindersTest() override { Console::RemoveListener(m_listener); }

    // What is planned since the last call: the type, and the minutes until then.
    std::string Take() {
        std::string all;
        for (const std::string& reminder : std::exchange(m_reminders, {})) {
            const std::size_t at = reminder.find(" at "), end = reminder.find(": ");
            const auto time = DateTime::Parse(reminder.substr(at + 4, end - at - 4));
            const TimeSpan wait = (time ? *time : DateTime()) - Time::UtcNow();
            all += reminder.substr(0, at) + " " +
                   ToText(std::chrono::round<std::chrono::minutes>(wait).count()) + ", ";
        }
        return all;
    }
    // Allows the reminders of a league's end.
    void StartAfterAnEvent() {
        Start();
        NotificationScheduler::Instance()->SetNotificationEnabled(Type::CollectPrize, true);
        PlayerStateWriter writer("Test");
        writer.PlayerState.SetFirstEventPlayTime(PQTime::Now());
        writer.Dispose();
        Take();
    }
    void ComeToLandingPage() {
        MenuSystem::Instance()->MoveToPage(MenuPageIdentifier::splash, true);
        WaitForPages();
        TapAndWait("start");
    }
    static bool IsAsked() {
        return DialogSystem::Instance()->CurrentPageID() == DialogPageIdentifier::notification_prompt;
    }

private:
    std::vector<std::string> m_reminders;
    int m_listener = 0;
};

TEST_F(RemindersTest, ThePlayerIsAskedOnceAfterTheFirstRunOfASession) {
    Start();
    ComeToLandingPage();
    EXPECT_FALSE(IsAsked());
    EXPECT_FALSE(PlayerStateManager::Instance()->HasTransactionsPending()) << "nobody has played yet";

    PlayerStats::IncreaseStatBy(PlayerStats::GenericStat::NumberOfRuns, 1);
    ComeToLandingPage();
    ASSERT_TRUE(IsAsked());
    RunFor(1);
    Photograph("build/notification_prompt.png");
    EXPECT_EQ(Take(), "");
    TapAndWait("accept");
    EXPECT_EQ(Take(), "PlayReminder 4320, PlayReminder 10080, KorrinRingReminder 1440, FreeSpriteDrop 7, "
                      "TicketsRefilled 49, ");
    RestartAfterKill();
    EXPECT_TRUE(PlayerState::Instance()->IsNotificationEnabled(Type::PlayReminder));
    PlayerStats::IncreaseStatBy(PlayerStats::GenericStat::NumberOfRuns, 1);
    ComeToLandingPage();
    EXPECT_FALSE(IsAsked());
}

TEST_F(RemindersTest, AChildIsAskedOnceAndThenAgainAtTheAgeOfConsent) {
    const auto countQuestions = [&] {
        int questions = 0;
        for (int run = 0; run < 2; ++run) {
            PlayerStats::IncreaseStatBy(PlayerStats::GenericStat::NumberOfRuns, 1);
            ComeToLandingPage();
            if (!IsAsked()) continue;
            ++questions;
            TapAndWait("accept");
        }
        EXPECT_TRUE(PlayerState::Instance()->IsNotificationEnabled(Type::PlayReminder));
        return questions;
    };
    const auto setAge = [&](int age) {
        Corvane::RequestAccessData player;
        player.m_playerAge = age;
        Files::WriteWhole(DataFolder() / "LegalPluginData.json", ToJson(player));
    };
    setAge(12);
    Start();
    EXPECT_EQ(countQuestions(), 1);
    Restart();
    EXPECT_EQ(countQuestions(), 0);
    setAge(13);
    Restart();
    EXPECT_EQ(countQuestions(), 1);
    Restart();
    EXPECT_EQ(countQuestions(), 0);
}

TEST_F(RemindersTest, FollowWhatTheyDependOn) {
    Start();
    NotificationScheduler& reminders = *NotificationScheduler::Instance();
    reminders.SetNotificationEnabled(Type::TicketsRefilled, true);
    EXPECT_EQ(Take(), "TicketsRefilled 49, ");
    {
        PlayerStateWriter writer("Test");
        writer.PlayerState.AddTickets(6);
        TicketManager::Instance()->SpendTickets(writer, 1);
        EXPECT_EQ(Take(), "TicketsRefilled 14, ");
        VipManager::PurchaseVipMode(3, writer);
        EXPECT_EQ(Take(), "") << "switched off";
    }
    reminders.SetNotificationEnabled(Type::KavumBoostReminder, true);
    EXPECT_EQ(Take(), "KavumBoostReminder 120, ");
    reminders.SetNotificationEnabled(Type::TicketsRefilled, false);
    reminders.RefreshReminders();
    EXPECT_EQ(Take(), "KavumBoostReminder 120, ");
}

// In Berlin, the clocks go forward at 01:00 UTC on 28 March 2027.
TEST_F(RemindersTest, ALeaguesEndIsAnnouncedBetweenTenAndTenInTheDevicesTimeZone) {
    StartAfterAnEvent();
    using namespace std::chrono;
    const struct {
        const char* Zone;
        DateTime FirstMinute; // UTC
    } cases[] = {
        {"UTC0", DateTime(2027y / March / 20, 10h)},
        {"CST-8", DateTime(2027y / March / 20, 2h)},
        {"PST8", DateTime(2027y / March / 20, 18h)},
        {"NZDT-13", DateTime(2027y / March / 19, 21h)},
        {"CET-1CEST,M3.5.0,M10.5.0/3", DateTime(2027y / March / 27, 9h)},
        {"CET-1CEST,M3.5.0,M10.5.0/3", DateTime(2027y / March / 28, 8h)},
    };
    for (const auto& [zone, first] : cases) {
        SCOPED_TRACE(Format("{0} {1}", zone, first.ToText()));
        const TimeZone timeZone(zone);
        const auto isAnnounced = [&](DateTime end) {
            MakeEventDefinition([&](EventDef& league) {
                league.m_type = EventDef::Ranking;
                league.m_endTimeUTC = end.ToUnixMilliseconds();
            })->SetupNotifications(false, true);
            return Take() != "";
        };
        EXPECT_FALSE(isAnnounced(first - 1min));
        EXPECT_TRUE(isAnnounced(first));
        EXPECT_TRUE(isAnnounced(first + 12h));
        EXPECT_FALSE(isAnnounced(first + 12h + 1min));
    }
}

TEST_F(RemindersTest, TheDefaultLeaguesEndIsAnnouncedInChinaAndEurope) {
    StartAfterAnEvent();
    const ServerContent content = ServerContent::Read("", SOURCE_FOLDER "/data/standins/events.xml");
    for (const char* const zone : {"CST-8", "GMT0", "EEST-3"}) {
        const TimeZone timeZone(zone);
        for (const EventDef& event :
             content.Events.DescribeAt(Time::UtcNow().ToUnixMilliseconds()).m_events) {
            if (event.m_type != EventDef::Ranking) continue;
            EventDefinition league;
            league.CreateFromServerData(event);
            league.SetupNotifications(false, true);
        }
        EXPECT_TRUE(Take().starts_with("CollectPrize ")) << zone;
    }
}

TEST_F(RemindersTest, ALinkOpensItsPageUnlessTheMenuIsBusy) {
    Start();
    TapAndWait("start");
    const auto follow = [&](std::string_view page) {
        DeepLinkingUtilities::HandleReceivedNotifications(false, "GoToPage",
                                                          DeepLinkingUtilities::ToPage(page));
        WaitForPages();
        return MenuSystem::Instance()->CurrentPageID();
    };
    using enum MenuPageIdentifier;
    for (const char* page : {"debug", "nowhere", "", "None"}) EXPECT_EQ(follow(page), landing) << page;
    DialogSystem::Instance()->ShowPage(DialogPageIdentifier::rate_us);
    WaitForPages();
    EXPECT_EQ(follow("sprite_drop"), landing);
    RunFor(1);
    Photograph("build/rate_us.png");
    TapAndWait("refuse");
    EXPECT_TRUE(PlayerState::Instance()->AppRated && PlayerState::Instance()->AppRatedVersion == "");
    EXPECT_EQ(follow("sprite_drop"), sprite_drop);

    TapAndWait("back");
    TapAndWait("start");
    Tap("start");
    RunUntil([] { return MenuSystem::Instance()->Empty(); });
    EXPECT_EQ(follow("sprite_drop"), None) << "a run is about to start";
}

} // namespace
} // namespace Zephrun
