/*
 * Drives the settings pages of a running game by tapping named buttons, then compares the profile,
 * the screen text and the files on disk with what each tap should have caused. Several tests
 * reduce the profile to one string through SwitchedOn, so a single comparison shows that the right
 * setting changed and that its neighbours did not. Open leads from the splash, or from a page that
 * has the settings button, to the wanted tab. Tests of persistence end the game through Restart or
 * RestartAfterKill and then read the settings again.
 */
#include "core/save/PQPropertyStore.h"
#include "core/values/EnumUtilities.h"
#include "platform/files/Files.h"
#include "platform/interface/ScrollView.h"
#include "platform/text/Format.h"
#include "platform/window/SystemDialogs.h"
#include "profile/PlayerStateDictionary.h"
#include "profile/PlayerStateManager.h"
#include "profile/PlayerStateWriter.h"
#include "publisher/session/MarovoSDKInit.h"
#include "server/ServerDispatch.h"
#include "server/friends/BXPluginSocial.h"
#include "shell/settings/GlobalSettings.h"
#include "standins/server/Database.h"
#include "tests/FakeBrowser.h"
#include "tests/GameTest.h"
#include "ui/stacks/DialogSystem.h"
#include "ui/stacks/MenuSystem.h"

namespace {

using namespace Zephrun;
using Type = NotificationManager::NotificationType;

class Settings : public GameTest {
protected:
    Settings() { Start(); }

    void Open(const std::string& tab = "game") {
        // The splash hides the settings button after a start. When a test calls Open again after
        // backing out of the page, the button is already visible and the tap on "start" is
        // skipped.
        if (!IsVisible("settings")) TapAndWait("start"); // the splash
        TapAndWait("settings");
        TapAndWait(tab);
    }

    // Everything that the switches can change.
    static std::string SwitchedOn() {
        // Each entry ends with a space and the order is fixed: music, sound, then the notification
        // types in enum order. Equal strings therefore mean equal settings, and one entry can be
        // cut out together with its space.
        const PlayerState& profile = *PlayerState::Instance();
        std::string on;
        if (profile.MusicVolume > 0) on += "music ";
        if (profile.SFXVolume > 0) on += "sound ";
        for (const Type type : EnumUtilities::GetValues<Type>()) {
            if (profile.IsNotificationEnabled(type)) on += std::string(EnumName(type)) + " ";
        }
        return on;
    }
};

TEST_F(Settings, EachSwitchChangesOnlyItsOwnSettingAndSurvivesTheProcess) {
    // Each notification has to be on before the baseline is taken. The loop below erases names
    // from that baseline, and erase throws out_of_range when find has returned npos.
    PlayerStateWriter writer("The test's reminders");
    for (const Type type : EnumUtilities::GetValues<Type>())
        writer.PlayerState.SetNotificationEnabled(type, true);
    writer.Dispose();
    const std::string everything = SwitchedOn();
    Open("notifications");
    // Opening the page must not change a setting by itself, for example while its switches take
    // their first positions.
    EXPECT_EQ(SwitchedOn(), everything);

    // Tab, switch, and the names that must vanish from SwitchedOn. A switch can govern several
    // notification types: "eventOver" turns off two at once.
    const std::tuple<const char*, const char*, std::vector<std::string>> switches[] = {
        {"game", "music", {"music"}},
        {"game", "sound", {"sound"}},
        {"notifications", "freeSprite", {"FreeSpriteDrop"}},
        {"notifications", "ticketsFull", {"TicketsRefilled"}},
        {"notifications", "eventOver", {"CollectPrize", "EventIsEnding"}},
        {"notifications", "messages", {"PushNotifications"}},
        {"notifications", "longAbsence", {"PlayReminder"}},
        {"notifications", "dailyKorrinRings", {"KorrinRingReminder"}},
        {"notifications", "membershipEnds", {"KavumBoostReminder"}}};
    for (const auto& [tab, name, settings] : switches) {
        std::string others = everything;
        // With "music sound " at the start and the setting "sound", the search finds "sound " at
        // index 6 and removes 6 characters, which leaves "music " followed by the notifications.
        for (const std::string& setting : settings)
            others.erase(others.find(setting + " "), setting.size() + 1);
        Tap(tab);
        Tap(name);
        EXPECT_EQ(SwitchedOn(), others) << name;
        // The second tap restores the baseline, so the next row starts with everything switched on
        // again.
        Tap(name);
        EXPECT_EQ(SwitchedOn(), everything) << name;
    }

    // The last row of the table has left the notifications tab open, so this switch can be reached
    // directly. One change is left on each of two tabs to be carried over the restart.
    Tap("eventOver");
    Tap("game");
    Tap("music");
    const std::string chosen = SwitchedOn();
    BackAndWait(); // records the changes
    RunFor(1);
    RestartAfterKill();
    Open();
    EXPECT_EQ(SwitchedOn(), chosen);
    EXPECT_EQ(GlobalSettings::Instance()->MusicVolume(), 0);
}

TEST_F(Settings, SurviveTheEndOfTheGameOnTheirPage) {
    Open();
    Tap("music");
    // The game ends while the settings page is still open, so the change has to be kept without
    // the step back that records it in the test above.
    Restart();
    EXPECT_EQ(GlobalSettings::Instance()->MusicVolume(), 0);
    Open();
    Tap("sound");
    SetHidden(true); // the player leaves the game, and the device ends it later
    // One frame is all the game gets between being hidden and being killed, so the new volume must
    // be stored within it.
    RunFrame();
    RestartAfterKill();
    EXPECT_EQ(GlobalSettings::Instance()->SfxVolume(), 0);
}

TEST_F(Settings, TheSwitchesFollowADownloadedProfile) {
    // Copied before the taps, so this profile still has music and sound on.
    const PlayerStateDictionary other = PlayerStateDictionary::FromPlayerState(*PlayerState::Instance());
    const std::string everything = SwitchedOn();
    Open();
    Tap("music");
    Tap("sound");
    PlayerState::Submit(other);
    EXPECT_EQ(SwitchedOn(), everything);
    // Shows that the switch itself followed the submitted profile. Had it kept its old position,
    // this tap would turn the music on, and the string would still equal the baseline.
    Tap("music");
    // Music is the first entry, so dropping the 6 characters of "music " gives the baseline
    // without it.
    EXPECT_EQ(SwitchedOn(), everything.substr(std::string("music ").size()));
}

TEST_F(Settings, ThePauseMenuShowsTheSameSwitches) {
    Open();
    Tap("music");
    BackAndWait();
    StartRun();
    // Music is already off here, so the pause menu is compared with a profile that differs from
    // the starting one.
    const std::string before = SwitchedOn();
    TapAndWait("pause");
    TapAndWait("showSettings");
    EXPECT_EQ(SwitchedOn(), before);
    Tap("sound");
    EXPECT_EQ(GlobalSettings::Instance()->SfxVolume(), 0);
    Tap("sound");
    EXPECT_EQ(SwitchedOn(), before);
}

TEST_F(Settings, GoingBackReturnsToTheSameTab) {
    Open("help");
    TapAndWait("licenses");
    BackAndWait();
    // The licenses button belongs to the help tab and the credits button to the game tab, so the
    // two together tell which tab is open.
    EXPECT_TRUE(IsVisible("licenses"));
    EXPECT_FALSE(IsVisible("credits"));
    BackAndWait();
    TapAndWait("settings");
    EXPECT_TRUE(IsVisible("credits")) << "a page that is opened anew begins with its first tab";
}

TEST_F(Settings, TheCreditsRollFromTheirStartOnEachVisit) {
    Open("game");
    for (int visit = 0; visit < 2; ++visit) {
        TapAndWait("credits");
        const auto& view = *Scenes::FindObject("roll")->Parent()->Get<ScrollView>();
        // The position runs from about 1 at the start of the roll to 0 at its end. On the second
        // visit this fails if the view has kept the 0 that the first visit ended with.
        EXPECT_GT(view.Position().y, 0.95f);
        RunFor(20);
        EXPECT_NEAR(view.Position().y, 0, 0.01f);
        BackAndWait();
    }
}

TEST_F(Settings, EveryButtonOpensItsPage) {
    const std::tuple<const char*, const char*, MenuPageIdentifier> menus[] = {
        {"game", "achievements", MenuPageIdentifier::achievements},
        {"game", "credits", MenuPageIdentifier::credits},
        {"help", "licenses", MenuPageIdentifier::additional_licenses}};
    for (const auto& [tab, button, page] : menus) {
        Open(tab);
        TapAndWait(button);
        EXPECT_EQ(MenuSystem::Instance()->CurrentPageID(), page);
        // The first step back leaves the opened page and the second leaves the settings, because
        // Open taps the settings button again in the next round.
        BackAndWait();
        BackAndWait();
    }
    Open();
    TapAndWait("giftCode");
    EXPECT_TRUE(DialogSystem::Instance()->IsPageOpen(DialogPageIdentifier::zn_gift_code));
    BackAndWait();

    Tap("help");
    const std::pair<const char*, const char*> documents[] = {{"appInformation", "应用信息"},
                                                             {"terms", "用户协议"},
                                                             {"privacy", "隐私政策"},
                                                             {"thirdParties", "第三方信息清单"},
                                                             {"permissions", "权限管理"}};
    for (const auto& [button, title] : documents) {
        Tap(button);
        const SystemDialogs::Question* const shown = SystemDialogs::Get().Current();
        // An assertion that ends the test, because the pointer is dereferenced in the next lines.
        ASSERT_TRUE(shown) << button;
        EXPECT_EQ(shown->Title, title);
        EXPECT_GT(shown->Text.size(), 100u);
        Tap("yes");
    }

    Tap("game");
    TapAndWait("age");
    EXPECT_TRUE(DialogSystem::Instance()->IsPageOpen(DialogPageIdentifier::age_gate));
}

TEST_F(Settings, TheScreenAndTheSupportMailHideThePublishersId) {
    FakeBrowser browser;
    Open("help");
    Tap("support");
    const std::string mail = browser.TakeAddress();
    // The address is percent-encoded: %20 is a space, %3A a colon and %0A a line feed. Only the
    // beginning is compared, as the account number, checked below, also has to be in the mail.
    EXPECT_TRUE(
        mail.starts_with("mailto:support@zephrun.example?subject=Zephrun%202%3A%20Velko%20Kavum%20"
                         "Customer%20Service%20Request&body=Velko%20Kavum%20Version%3A%203.2.0%20%0A"))
        << mail;
    const std::string& secret = MarovoSDKInit::Instance().Open_id;
    const std::string account = platform::ToText(ServerDispatch::SafeLocalPlayerID());
    for (const std::string& text : {mail, ScreenText()}) {
        EXPECT_EQ(text.find(secret), text.npos);
        // Leaves out the first and last four characters, so an id that is merely trimmed or masked
        // at its ends is still found. A 32-character id is searched for by its middle 24. The id
        // must be longer than 8 characters, since an empty string is found in any text.
        EXPECT_EQ(text.find(secret.substr(4, secret.size() - 8)), text.npos);
        EXPECT_NE(text.find(account), text.npos);
    }
}

TEST_F(Settings, TheFirstSocialLoginIsRewardedOnce) {
    Open("social");
    TapAndWait("login");
    EXPECT_TRUE(BXPluginSocial::IsSocialLoggedIn());
    RunFor(1);
    WaitForPages();
    ASSERT_TRUE(DialogSystem::Instance()->IsPageOpen(DialogPageIdentifier::facebook_login_confirm));
    TapAndWait("close");
    RunFor(2);
    EXPECT_FALSE(IsVisible("loginReward"));
    // The bar no longer offers the login, which would now log the player out.
    for (int i = 0; i < 3; ++i, RunFor(8)) EXPECT_FALSE(IsVisible("invitation"));

    TapAndWait("logout");
    EXPECT_FALSE(BXPluginSocial::IsSocialLoggedIn());
    // The same profile logs in a second time and must not be offered the reward again.
    TapAndWait("login");
    RunFor(1);
    EXPECT_TRUE(DialogSystem::Instance()->Empty());
}

TEST_F(Settings, DeletingTheAccountTakesTwoConfirmationsAndDeletesItOnTheServerToo) {
    // Used before the deletion, so that the server knows of the 30 rings, and again after the
    // restart, so that the 0 is not just a local profile still waiting for the server.
    const auto isSynchronised = [] {
        return ServerDispatch::IsServerOnline() && !PlayerStateManager::Instance()->HasTransactionsPending();
    };
    SetPremiumRings(30);
    RunUntil(isSynchronised);
    Open("help");
    // The first round cancels at the second confirmation; the next one stops there with the dialog
    // open for the taps below.
    for (const bool isMeant : {false, true}) {
        TapAndWait("deleteAccount");
        EXPECT_NE(ScreenText().find("|注销游戏账号|\u00A0\u00A0\u00A0\u00A0\u00A0\u00A0为保障"),
                  std::string::npos);
        Tap("confirm");
        EXPECT_NE(ScreenText().find("可通过邮件（privacy@zephrun.example）或客服电话（400-000-0000）"),
                  std::string::npos);
        if (!isMeant) TapAndWait("cancel");
    }
    // A player who goes on tapping has not read the warning.
    const std::vector<VisibleButton> buttons = VisibleButtons();
    const auto confirm = std::ranges::find(buttons, "confirm", &VisibleButton::Name);
    // Taps a fixed place, every half second. The twelfth tap comes 5.5 seconds after the first,
    // and none of them may delete the account.
    for (int tap = 0; tap < 12; ++tap, RunFor(0.5)) TapAt(confirm->Center);
    EXPECT_EQ(PlayerState::Instance()->KorrinRings(), 30);
    const std::string save = PQPropertyStore::GetFilePath(PQPropertyStore::FileType::Primary);
    // Copies of a save set aside as damaged also hold the player's data, so the deletion has to
    // remove them along with the save itself.
    for (const char* copy : {"-damaged-1", "-backup-damaged-2"}) Files::WriteWhole(save + copy, "old data");
    Tap("confirm");
    Back(); // must not save the game from quitting
    RunUntil([this] { return GameEngine().IsQuitting(); }, 5);
    for (const std::string& name : Files::List(DataFolder().Path()))
        EXPECT_EQ(name.find("damaged"), name.npos) << name;
    Restart();
    RunUntil(isSynchronised);
    EXPECT_EQ(PlayerState::Instance()->KorrinRings(), 0);
    // Only the start button is on the screen, with no dialog or message left over from the
    // deletion.
    EXPECT_EQ(ScreenText(), "开始|");
}

TEST_F(Settings, ADeletedAccountLeavesNothingBehind) {
    SetSetting("standInServer.content", "standins/server.xml"); // has a letter and a friend for each player
    // The fixture has already started the game, so the new server content needs another start.
    Restart();
    RunUntil([] { return ServerDispatch::IsServerOnline(); });
    // Two names in turn, because the name given up must disappear as well as the current one.
    const std::string earlierName = "春天的风", name = "追风的人";
    for (const std::string& chosen : {earlierName, name}) {
        ServerDispatch::RequestChangeName(chosen);
        RunFor(1);
    }
    ServerDispatch::Instance()->RequestAddCustomFriend("WREN2026");
    RunFor(1);
    const std::string number = platform::ToText(ServerDispatch::LocalPlayerID());
    const auto filesWith = [&](const std::string& text) {
        std::string files;
        for (const auto& file : std::filesystem::recursive_directory_iterator(DataFolder().Path())) {
            if (file.is_regular_file() && Files::ReadWhole(file.path())->find(text) != text.npos)
                files += file.path().filename().string() + " ";
        }
        return files;
    };

    Files::WriteWhole(DataFolder() / "tracking_log.txt.old", earlierName); // by an earlier version
    Open("help");
    TapAndWait("deleteAccount");
    // Proves that the search finds the name and the number while the account exists. Without this,
    // the empty results at the end would prove nothing.
    EXPECT_NE(filesWith(name), "");
    EXPECT_NE(filesWith(number), "");
    Tap("confirm");
    RunFor(10); // the player reads the warning
    {
        Database database(DataFolder() / "server/accounts.db", "");
        // Both objects live until the closing brace, where the lock is released before its
        // database closes. The tap inside the block meets a locked database, and the later one can
        // succeed.
        Database::Transaction lock(database); // so the server cannot delete anything
        Tap("confirm");
    }
    EXPECT_EQ(TakeErrors().size(), 1);
    EXPECT_TRUE(Shows("账号没有注销成功")) << ScreenText();
    EXPECT_NE(filesWith(name), "");
    Photograph("build/failed_deletion.png");
    // Tries again in the dialog that the failure has left open, without another wait for the
    // warning.
    Tap("confirm");
    const auto expectNothing = [&] {
        for (const std::string& text : {earlierName, name, number}) EXPECT_EQ(filesWith(text), "") << text;
    };
    expectNothing(); // the game may be killed now
    RunUntil([this] { return GameEngine().IsQuitting(); }, 5);
    Stop();
    // Searched again after the end of the game, since shutting down could write the profile or a
    // log once more.
    expectNothing();
}

TEST_F(Settings, TheAddressesAlsoStandOnTheScreen) {
    Open("help");
    EXPECT_TRUE(Shows("|support@zephrun.example|")) << ScreenText();
    DialogSystem::Instance()->ShowPage(DialogPageIdentifier::update_game);
    WaitForPages();
    EXPECT_TRUE(Shows("|https://zephrun.example/download|")) << ScreenText();
}

TEST_F(Settings, AllocateNothingWhileNothingChanges) {
    for (const char* tab : {"game", "notifications", "social", "help"}) {
        // Compared as a string_view, because == on two const char* compares addresses. The first
        // tab needs Open to get past the splash; the others are a tap away.
        if (std::string_view(tab) == "game")
            Open();
        else
            TapAndWait(tab);
        EXPECT_EQ(CountAllocations(2), 0) << tab;
    }
}

} // namespace
