#include "platform/device/Device.h"
#include "profile/PlayerState.h"
#include "profile/inbox/InboxManager.h"
#include "server/ServerDispatch.h"
#include "tests/GameTest.h"
#include "ui/stacks/DialogSystem.h"

#include <thread>

namespace Zephrun {
namespace {

using Dialog = DialogPageIdentifier;

class IdentityDialogs : public GameTest {
protected:
    IdentityDialogs() { SetSetting("standInServer.content", "standins/server.xml"); }

    void Open(Dialog dialog) {
        DialogSystem::Instance()->ShowPage(dialog);
        WaitForPages();
    }
    void StartOnline() {
        Start();
        RunUntil([] { return ServerDispatch::IsServerOnline(); });
    }
    // The answer to a gift code takes real time.
    void WaitFor(std::string_view text) {
        RunUntil([&] {
            std::this_thread::sleep_for(std::chrono::milliseconds(1));
            return Shows(text);
        });
    }
};

TEST_F(IdentityDialogs, TheServerAcceptsOrRefusesAName) {
    struct Case {
        const char* Typed;
        const char* Result;
        const char* Name;
    };
    constexpr Case cases[] = {
        {"追风", "完成了！", "追风"}, {"小雀", "这个名字已经有人用了", "追风"}, // another player's name
    };
    StartOnline();
    for (const Case& one : cases) {
        Open(Dialog::change_name);
        Tap("name");
        TypeText("\b\b\b\b\b\b");
        TypeText(one.Typed + std::string("\n"));
        RunUntil([&] { return Shows(one.Result); });
        WaitForPages();
        EXPECT_EQ(ServerDispatch::CustomName(), one.Name);
        TapAndWait("confirm");
        EXPECT_TRUE(DialogSystem::Instance()->Empty());
    }
}

TEST_F(IdentityDialogs, AForbiddenNameIsRefusedAndCanBeCorrected) {
    StartOnline();
    Open(Dialog::change_name);
    Tap("name");
    TypeText("官方小风");
    TapAndWait("confirm");
    EXPECT_TRUE(Shows("名字里有不合适的词")) << ScreenText();
    TapAndWait("confirm");
    EXPECT_TRUE(Shows("|我|输入你的名字|官方小风|")) << ScreenText();
    TypeText("\b\b\b\b追风\n");
    RunUntil([] { return Shows("完成了！"); });
    EXPECT_EQ(ServerDispatch::CustomName(), "追风");
}

TEST_F(IdentityDialogs, WithoutAServerTheNameDialogReportsAfterEightSeconds) {
    SetSetting("gameServer.host", "none");
    Start();
    Open(Dialog::change_name);
    Tap("name");
    TypeText("追风\n");
    Back(); // the dialog stays until the wait is over
    RunFor(7.5);
    EXPECT_TRUE(DialogSystem::Instance()->IsPageOpen(Dialog::change_name));
    RunFor(1);
    WaitForPages();
    EXPECT_TRUE(Shows("请检查网络连接")) << ScreenText();
}

TEST_F(IdentityDialogs, AnEmptyNameIsNotSent) {
    StartOnline();
    Open(Dialog::change_name);
    EXPECT_TRUE(Shows("|我|输入你的名字|取消|")) << "the field must be empty: " << ScreenText();
    for (const char* blank : {"", "  ", "\u3000"}) { // the last one is the space of Chinese input methods
        Tap("name");
        TypeText("\b\b\b\b\b\b");
        TypeText(blank);
        Tap("confirm");
        RunFor(1);
        EXPECT_TRUE(Shows("|我|输入你的名字|取消|")) << ScreenText();
    }
    EXPECT_EQ(ServerDispatch::CustomName(), "");
}

TEST_F(IdentityDialogs, WhatThePlayerIsTypingOutlastsADialogThatCoversIt) {
    const struct {
        Dialog Page;
        const char* Field;
        const char* Button;
        const char* Typed;
    } cases[] = {{Dialog::change_name, "name", "confirm", "追风"},
                 {Dialog::player_code, "code", "add", "WREN2026"},
                 {Dialog::zn_gift_code, "code", "redeem", "LANTERN"}};
    StartOnline();
    for (const auto& [page, field, button, typed] : cases) {
        Open(page);
        Tap(field);
        TypeText("\b\b\b\b\b\b");
        TypeText(typed);
        Device::SetReachability(Device::Network::None);
        RunUntil([] { return DialogSystem::Instance()->CurrentPageID() == Dialog::network; });
        Device::SetReachability(Device::Network::Local);
        WaitForPages();
        DialogSystem::Instance()->CloseCurrentPage();
        WaitForPages();
        EXPECT_TRUE(Shows(std::string("|") + typed + "|")) << ScreenText();
        RunUntil([] { return ServerDispatch::IsServerOnline(); });
        Tap(button);
        RunFor(1);
        DialogSystem::Instance()->CloseAllPages();
        WaitForPages();
    }
    EXPECT_EQ(ServerDispatch::CustomName(), "追风");
    EXPECT_TRUE(ServerDispatch::FriendsDispatch()->FindUser(101));
}

TEST_F(IdentityDialogs, AFriendIsAddedByCode) {
    StartOnline();
    Open(Dialog::player_code);
    TypeText("wren-2026"); // the field has the focus at once
    EXPECT_TRUE(Shows("|WREN2026|"));
    Back();
    EXPECT_TRUE(DialogSystem::Instance()->IsPageOpen(Dialog::player_code)) << "the back key only ends typing";
    Tap("code");
    TypeText("wren2026\n");
    WaitForPages();
    RunFor(1);
    EXPECT_TRUE(ServerDispatch::FriendsDispatch()->FindUser(101));

    Open(Dialog::player_code);
    Tap("add"); // without a code, it leads back to the field
    TypeText(ServerDispatch::FriendCode());
    TapAndWait("add");
    EXPECT_TRUE(Shows("没有成功")) << "nobody is their own friend: " << ScreenText();
}

TEST_F(IdentityDialogs, AGiftCodeShowsItsRewards) {
    StartOnline();
    Open(Dialog::zn_gift_code);
    Tap("code");
    TypeText("nothing\n"); // Enter redeems the code
    WaitFor("兑换码无效");
    RunFor(2.1);
    EXPECT_FALSE(Shows("兑换码无效"));
    TakeErrors();

    const int rings = PlayerState::Instance()->Rings;
    Tap("code");
    TypeText("\b\b\b\b\b\b\blantern");
    Tap("redeem");
    WaitFor("金环<color=#FFFFFF>x500</color>");
    EXPECT_EQ(PlayerState::Instance()->Rings, rings + 500);

    TapAndWait("close");
    Open(Dialog::zn_gift_code);
    Tap("code");
    TypeText("lantern\n");
    WaitFor("已经用过");
    TakeErrors();
}

TEST_F(IdentityDialogs, AGiftCodeNeedsAnEntryAndAConnection) {
    SetSetting("giftCodes.address", "https://127.0.0.1:1");
    StartOnline();
    Open(Dialog::zn_gift_code);
    Tap("redeem");
    RunFor(0.1);
    EXPECT_TRUE(Shows("请输入兑换码")) << ScreenText();
    Tap("code");
    TypeText("LANTERN\n");
    Tap("redeem");
    WaitFor("请检查网络连接");
    TakeErrors();
}

TEST_F(IdentityDialogs, TheSocialButtonLogsInOffersTheRewardAndLogsOut) {
    ReplaceData("scenes/pages/s_dialog_player_code.xml", R"xml(
        <page kind="Dialog" id="player_code">
          <button name="social" rect="center 0 0 300 90" onClick="this.Click()">
            <FacebookButtonHandler m_logInText="in" m_logOutText="out"/>
            <text name="in" text="log in"/><text name="out" text="log out"/>
          </button>
        </page>)xml");
    Start();
    Open(Dialog::player_code);
    EXPECT_TRUE(Shows("log in"));
    Tap("social");
    RunFor(1);
    WaitForPages();
    TapAndWait("close"); // which claims the reward
    EXPECT_EQ(std::ranges::count(PlayerState::Instance()->LocalInboxItems, "FacebookBox",
                                 &InboxManager::InboxItem::ProductId),
              1);
    EXPECT_TRUE(Shows("log out"));
    Tap("social");
    EXPECT_TRUE(Shows("log in"));
}

} // namespace
} // namespace Zephrun
