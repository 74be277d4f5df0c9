/*
 * Presses the buttons of the popups page, reached from the run tab, and checks what they set off:
 * errors and exceptions, adverts, notifications, reward dialogs and a diagnostic mail. The effects
 * are observed where they arrive, such as at the error handlers of PQVessaCore, a console
 * listener, the server's notification count or the link handed to a fake browser. Some of them
 * take several frames, so taps alternate with running the engine. Two tests stand apart: one
 * reaches the debug page through a notification, the other calls the function that cuts a text to
 * its end.
 */
#include "core/device/PQVessaCore.h"
#include "core/save/PQPropertyStore.h"
#include "debug/menu/triggers/DebugEmailLogs.h"
#include "platform/crypto/Base64.h"
#include "platform/files/Files.h"
#include "platform/window/SystemDialogs.h"
#include "profile/PlayerState.h"
#include "publisher/adverts/MarovoADInterstitialLogic.h"
#include "publisher/adverts/MarovoADRewardLogic.h"
#include "publisher/plugin/Utils.h"
#include "server/calls/WQNet.h"
#include "standins/server/StandInServer.h"
#include "store/notifications/DeepLinkingUtilities.h"
#include "tests/FakeBrowser.h"
#include "tests/debug/DebugMenuTest.h"
#include "ui/stacks/DialogSystem.h"
#include "ui/stacks/MenuSystem.h"

namespace {

using namespace Zephrun;

// Gathers both kinds of report in one string, with a bar after each, so that a single comparison
// checks their content, number and order.
class ReportedErrors : public Component {
    REFLECTED
public:
    std::string m_text;
    void OnError(const std::string& text, int32_t code) { m_text += Format("{0} {1}|", text, code); }
    void OnException(const std::string& text, const std::string&, int32_t) { m_text += text + "|"; }
};
DESCRIBE(ReportedErrors, Component)

// Appends all log lines to a text while it exists.
class LogListener {
public:
    // The listener keeps a reference to the string, so the string must outlive this object.
    // Declaring the string first ensures that, as locals are destroyed in reverse order.
    explicit LogListener(std::string& log)
        : m_id(platform::Console::AddListener(
              [&log](std::string_view line, std::string_view, platform::Console::Kind) { log += line; })) {}
    ~LogListener() { platform::Console::RemoveListener(m_id); }

private:
    int m_id;
};

class TestTriggers : public DebugMenuTest {
protected:
    TestTriggers() {
        StartInDebugMenu();
        OpenTab("run");
        TapAndWait("popups");
    }
};

// Uses the plain menu fixture, because TestTriggers would already have opened the debug menu.
TEST_F(DebugMenuTest, ANotificationCanOpenIt) {
    Start();
    TapAndWait("start");
    DeepLinkingUtilities::HandleReceivedNotifications(false, "GoToPage",
                                                      DeepLinkingUtilities::ToPage("debug"));
    WaitForPages();
    EXPECT_EQ(MenuSystem::Instance()->CurrentPageID(), MenuPageIdentifier::debug);
}

TEST_F(TestTriggers, ErrorsReachTheCrashReporters) {
    auto& reported = Object::Make("reported").Add<ReportedErrors>();
    PQVessaCore::Instance()->AddLogErrorHandler({&reported, &ReportedErrors::OnError});
    PQVessaCore::Instance()->AddLogExceptionHandler({&reported, &ReportedErrors::OnException});
    Tap("error");
    // The second round shows that an exception does not stop later ones from being thrown and
    // reported. It is thrown in OnFrame, hence the frame after each tap.
    for (int i = 0; i < 2; ++i) {
        Tap("crash");
        RunFrame();
    }
    const std::string crash = "UncaughtException.OnFrame on \"crasher\": std::runtime_error: Test crash|";
    EXPECT_EQ(reported.m_text, "Test error 0|" + crash + crash);
    // One error and two exceptions. Taking them also keeps the fixture from failing the test over
    // them.
    EXPECT_EQ(TakeErrors().size(), 3u);
}

TEST_F(TestTriggers, ShowAdverts) {
    // Without this, a new player gets no interstitial in the first session.
    MarovoADInterstitialLogic::Instance().FetchAd();
    // At one frame a second the long wait needs a sixtieth of the usual frames. The normal rate is
    // back before the first tap.
    SetFrameRate(1);
    RunUntil([] { return MarovoADInterstitialLogic::Instance().IsADReady(); }, 700);
    SetFrameRate(60);
    Tap("interstitial");
    // Stops the test here if there is no dialog, since the next tap answers it.
    ASSERT_TRUE(platform::SystemDialogs::Get().Current());
    Tap("no");

    const int32_t before = PlayerState::Instance()->KorrinRings();
    RunUntil([] { return MarovoADRewardLogic::Instance().IsADReady(); });
    Tap("rewardedVideo");
    RunFor(10);
    EXPECT_EQ(PlayerState::Instance()->KorrinRings(), before + 100);
}

TEST_F(TestTriggers, SendNotifications) {
    std::string log;
    const LogListener listener(log);
    Tap("notification");
    WaitForPages();
    EXPECT_TRUE(DialogSystem::Instance()->IsPageOpen(DialogPageIdentifier::notification_prompt));
    EXPECT_EQ(log.find("Test Notification!"), log.npos) << "the player has not agreed yet";
    TapAndWait("accept");
    RunFor(1);
    // The text ends before the seconds, which depend on how long the earlier steps took.
    EXPECT_NE(log.find("Reminder TicketsRefilled at 3/3/2027 12:00:"), log.npos) << log;
    EXPECT_NE(log.find("Test Notification!"), log.npos);

    Tap("pushNotification");
    RunUntil([this] { return GameServer()->NotificationCount() == 2; });
}

TEST_F(TestTriggers, AnnounceASampleOfEachReward) {
    Photograph("build/debug_popups.png");
    EXPECT_TRUE(Shows("Launch LevelUp Reward Interstitial|"));
    TapAndWait("levelUp");
    std::string shown;
    int count = 0;
    // Closes one dialog per pass until none is left, so `count` is the number of samples. Their
    // texts are joined because the check does not depend on their order.
    for (; DialogSystem::Instance()->IsPageOpen(DialogPageIdentifier::level_up_interstitial); ++count) {
        shown += ScreenText();
        BackAndWait();
        // A sample can lead to this page, which has to be left as well before the loop looks for
        // the next dialog.
        if (MenuSystem::Instance()->CurrentPageID() == MenuPageIdentifier::multiplierup) BackAndWait();
    }
    EXPECT_EQ(count, 5);
    for (const char* reward : {"+25%", "silver Box", "Fenlo", "活动开放了！"})
        EXPECT_NE(shown.find(reward), shown.npos) << reward;
}

// Decodes what follows `start` in the link, up to `end`.
std::string PartOf(const std::string& link, std::string_view start, std::string_view end) {
    // `start` must occur in the link. The piece is returned with its percent escapes still in it,
    // and the caller replaces those. Without `end` the piece runs to the end of the link.
    const std::size_t begin = link.find(start) + start.size();
    return link.substr(begin, link.find(end, begin) - begin);
}

TEST_F(TestTriggers, MailTheIdsTheSaveAndTheLog) {
    FakeBrowser browser;
    Tap("mail");
    const std::string mail = browser.TakeAddress();
    EXPECT_TRUE(mail.starts_with("mailto:?subject=VelkoKavum%20IDs%20and%20Logs&body=Player%20ID%3A%20"))
        << mail.substr(0, 200);
    // In a mailto link a plus is a literal plus and not a space, so spaces must be %20 and the
    // pluses of Base64 %2B.
    EXPECT_EQ(mail.find('+'), mail.npos);
    EXPECT_EQ(mail.find(Utils::GetDeviceId()), mail.npos) << "the id is the player's only credential";
    EXPECT_EQ(mail.find(*WQNet::AuthenticationToken()), mail.npos);
    EXPECT_NE(mail.find("WQNetLogin"), mail.npos);
    std::string save = PartOf(mail, "SAVE%20FILE%3A%20%0A", "%0AWQNet%20LOG");
    // Besides letters and digits, Base64 uses only these three characters, so undoing their
    // escapes restores the encoded save.
    for (const auto& [escaped, plain] : {std::pair("%2B", "+"), std::pair("%2F", "/"), std::pair("%3D", "=")})
        for (std::size_t at; (at = save.find(escaped)) != save.npos;) save.replace(at, 3, plain);
    EXPECT_EQ(platform::FromBase64(save), PQPropertyStore::GetSaveFileAsWholeString());

    // An argument for the mail program may have 128 KB.
    const std::string savePath = PQPropertyStore::GetFilePath(PQPropertyStore::FileType::Primary);
    // Far more than fits, and each quote grows to three characters as %22. The mail must drop the
    // beginning of the log and keep its end.
    platform::Files::Append(platform::Files::DataFolder() + "/wqnet_log.txt",
                            std::string(1'000'000, '"') + "the end");
    // The largest save that is still included, and one byte more. 61440 zero bytes make 61440 / 3
    // * 4 = 81920 characters, all "A" and without padding; 61441 bytes are replaced by a note.
    for (const auto& [size, text] :
         {std::pair(60 * 1024, "AAAA%0AWQNet"),
          std::pair(60 * 1024 + 1, "61441%20bytes%2C%20too%20long%20for%20a%20mail")}) {
        platform::Files::WriteWhole(savePath, std::string(size, '\0'));
        Tap("mail");
        const std::string longMail = browser.TakeAddress();
        EXPECT_LT(longMail.size(), 128u * 1024);
        EXPECT_TRUE(longMail.ends_with("%22the%20end"));
        EXPECT_NE(longMail.find(text), longMail.npos);
    }
    platform::Files::Delete(savePath);
    Tap("mail");
    EXPECT_NE(browser.TakeAddress().find("could%20not%20be%20read%0AWQNet"), std::string::npos);
}

TEST(DiagnosticMail, CutsNoCharacterInTwo) {
    // The middle character takes three bytes in UTF-8, so the text has five. The last 4 bytes are
    // whole characters, but the last 3 would start inside one, so only "b" remains. A count above
    // the length returns the whole text.
    for (const auto& [count, end] :
         {std::pair(9, "a米b"), std::pair(4, "米b"), std::pair(3, "b"), std::pair(2, "b"), std::pair(0, "")})
        EXPECT_EQ(DebugEmailLogs::End("a米b", count), end) << count;
}

} // namespace
