#include "profile/inbox/InboxManager.h"

#include "core/events/PQEventDispatch.h"
#include "core/save/PQPropertyList.h"
#include "platform/text/Format.h"
#include "profile/PlayerState.h"
#include "profile/PlayerStateManager.h"
#include "server/ServerDispatchMessages.h"
#include "shell/text/LanguageStringIdentifier.h"
#include "store/Vendor.h"
#include "tests/GameTest.h"

namespace {

using namespace Zephrun;

class Inbox : public GameTest {
protected:
    using enum LanguageStringIdentifier;

    static const PlayerState& Profile() { return *PlayerState::Instance(); }
    static PlayerStateDataTransaction LastTransaction() {
        return PlayerStateManager::Instance()->PlayerStateDataTransactions().back();
    }
    static MessageItem Message(int64_t id, std::string caption, std::string body, int32_t gift = 0) {
        return {.m_messageId = id,
                .m_messageType = MessageItem::Admin,
                .m_giftProductId = gift ? std::optional<std::string>("KorrinRing") : std::nullopt,
                .m_giftQuantity = gift,
                .m_messageCaption = std::move(caption),
                .m_messageBody = std::move(body)};
    }
    static void Receive(std::vector<MessageItem> messages) {
        ServerDispatchMessages::Instance()->ReceiveMessages(std::move(messages));
    }
    static std::string Items() {
        std::string items;
        for (int index = 0; index < InboxManager::NumItems(); ++index) {
            const InboxManager::InboxItem item = InboxManager::GetItem(index);
            items += platform::Format("{0} {1}: {2} {3} {4}|", item.MessageID, item.GetTitleString(),
                                      item.GetDescriptionString(), item.RewardInteger, item.ProductId);
        }
        return items;
    }
};

TEST_F(Inbox, StoresEachPrizeBoxAsAnItemOfItsOwn) {
    Start();
    InboxManager::AddItem(INBOX_DEFAULT_TITLE, INBOX_DEFAULT_MESSAGE, "GoldRing", 30);
    InboxManager::AddItem(INBOX_DEFAULT_TITLE, INBOX_DEFAULT_MESSAGE, "GoldBox", 2);
    Restart();
    EXPECT_EQ(Items(),
              "0 送给你的奖励: 你收到一份礼物！ 30 GoldRing|-1 送给你的奖励: 你收到一份礼物！ 1 GoldBox|"
              "-2 送给你的奖励: 你收到一份礼物！ 1 GoldBox|");
    EXPECT_EQ(Profile().NextInboxId, 3);
}

TEST_F(Inbox, PaysEachServerMessageOnce) {
    Start();
    InboxManager::AddItem(INBOX_DEFAULT_TITLE, INBOX_DEFAULT_MESSAGE, "GoldRing", 30);
    const std::vector messages{Message(7, "INBOX_DEFAULT_TITLE", "INBOX_VIP_DESCRIPTION,24", 5),
                               Message(9, "LABEL_INBOX", "INBOX_DEFAULT_MESSAGE")};
    Receive(messages);
    const std::string local = "0 送给你的奖励: 你收到一份礼物！ 30 GoldRing|";
    const std::string second = "9 信箱: 你收到一份礼物！ 0 |";
    EXPECT_EQ(Items(), local + "7 送给你的奖励: 获得24小时疾风会员！ 5 KorrinRing|" + second);

    const int rings = Profile().KorrinRings();
    const InboxManager::InboxItem gift = InboxManager::GetItem(1);
    EXPECT_TRUE(InboxManager::ClaimPrize(gift));
    EXPECT_EQ(LastTransaction().m_transactionName, "Claim Remote Inbox Item");
    ASSERT_TRUE(LastTransaction().m_messageClaim);
    EXPECT_EQ(LastTransaction().m_messageClaim->m_messageId, 7);
    EXPECT_FALSE(InboxManager::ClaimPrize(gift));

    RestartAfterKill();
    Receive(messages);
    EXPECT_FALSE(InboxManager::ClaimPrize(gift));
    EXPECT_EQ(Items(), local + second);
    EXPECT_EQ(Profile().KorrinRings(), rings + 5);

    // Once the server has dropped the message, the profile forgets it too.
    Receive({messages[1]});
    EXPECT_EQ(LastTransaction().m_transactionName, "Clean Up Claimed Inbox Items");
    EXPECT_TRUE(Profile().ClaimedRemoteInboxItems.empty());
    EXPECT_EQ(Items(), local + second);
}

// Counts the saves.
class SaveCounter : public Component {
    REFLECTED
public:
    int m_saves = 0;

protected:
    void OnCreate() override { PQEventDispatch::RegisterInterest(EventNames::OnPropertyStoreSave, this); }

private:
    void Event_OnPropertyStoreSave(PQPropertyList&) { ++m_saves; }
};
DESCRIBE(SaveCounter, Component, Event_OnPropertyStoreSave)

TEST_F(Inbox, ForgetsAllDroppedMessagesWithOneSave) {
    Start();
    std::vector<MessageItem> messages;
    for (int64_t id = 1; id <= 20; ++id) messages.push_back(Message(id, "LABEL_INBOX", "LABEL_INBOX", 5));
    Receive(messages);
    while (InboxManager::NumItems() > 0) InboxManager::ClaimPrize(InboxManager::GetItem(0));
    const SaveCounter& counter = Object::Make("counter").Add<SaveCounter>();
    Receive({messages[7]});
    EXPECT_EQ(counter.m_saves, 1);
    Receive({messages[7]});
    EXPECT_EQ(counter.m_saves, 1) << "nothing has changed";
    RestartAfterKill();
    EXPECT_EQ(Profile().ClaimedRemoteInboxItems, std::vector<int64_t>{8});
}

TEST_F(Inbox, AGiftOfTooManyBoxesDoesNotStopTheGame) {
    Start();
    MessageItem gift = Message(7, "INBOX_DEFAULT_TITLE", "INBOX_DEFAULT_MESSAGE", 2'147'483'647);
    gift.m_giftProductId = "GoldBox";
    Receive({gift});
    EXPECT_TRUE(InboxManager::ClaimPrize(InboxManager::GetItem(0)));
    EXPECT_EQ(InboxManager::NumItems(), 0);
}

TEST_F(Inbox, IgnoresRepeatedAndInvalidMessageIds) {
    Start();
    InboxManager::AddItem(INBOX_DEFAULT_TITLE, INBOX_DEFAULT_MESSAGE, "GoldRing", 30);
    const MessageItem gift = Message(7, "LABEL_INBOX", "LABEL_INBOX", 5);
    Receive({gift, Message(0, "LABEL_INBOX", "LABEL_INBOX", 5), gift});
    EXPECT_EQ(Items(), "0 送给你的奖励: 你收到一份礼物！ 30 GoldRing|7 信箱: 信箱 5 KorrinRing|");
}

TEST_F(Inbox, ReadsTheTextsOfTheServer) {
    Start();
    EXPECT_EQ(InboxManager::ParseRemoteString("INBOX_EMPTY,{0}", MessageItem::IsLocalised),
              "INBOX_EMPTY,{0}");
    EXPECT_EQ(InboxManager::ParseRemoteString("INBOX_VIP_DESCRIPTION,24", 0), "获得24小时疾风会员！");
    EXPECT_EQ(TakeErrors().size(), 0);
    EXPECT_EQ(InboxManager::ParseRemoteString("{ {0} {x},LABEL_INBOX", 0), "{ 信箱 {x}");
    EXPECT_EQ(TakeErrors().size(), 1);

    for (const auto& [position, text] : {std::pair(2, "第二名"), std::pair(20, "20"), std::pair(0, "0")}) {
        MessageItem message =
            Message(4, "EVENT_RANK_PROMOTED", Format("EVENT_RANK_PROMOTED_BODY,{0},1500,7", position));
        message.m_messageType = MessageItem::EventRank + 16 * 3;
        Receive({message});
        const InboxManager::InboxItem item = InboxManager::GetItem(0);
        EXPECT_EQ(item.NewRank, 7);
        EXPECT_EQ(item.MessageType, MessageItem::EventRank);
        EXPECT_TRUE(item.DescriptionString.starts_with(Format("名次：{0}　得分：1,500", text)))
            << item.DescriptionString;
        EXPECT_EQ(item.GetDescriptionString(), item.DescriptionString) << "the letter and its dialog agree";
    }
}

TEST_F(Inbox, TheLetterWithAnEventsPrizeBearsTheEventsTitle) {
    Start();
    for (const auto& [caption, title] : {std::pair("Sun, wind", "Sun, wind"),
                                         {"LABEL_INBOX", "信箱"},
                                         {"INBOX_VIP_DESCRIPTION,24", "获得24小时疾风会员！"}}) {
        MessageItem prize = Message(7, caption, "INBOX_DEFAULT_MESSAGE", 5);
        prize.m_messageType = MessageItem::EventRewardFinal + 16 * 3;
        Receive({prize});
        EXPECT_EQ(InboxManager::GetItem(0).GetTitleString(), title);
    }
}

TEST_F(Inbox, KeepsAPrizeUntilTheCatalogueCanGrantIt) {
    Launch();
    RunUntil([] { return PlayerState::Instance() && InboxManager::NotNull(); });
    ASSERT_FALSE(Vendor::Instance()->IsLoaded());
    InboxManager::AddItem(INBOX_DEFAULT_TITLE, INBOX_DEFAULT_MESSAGE, "GoldRing", 30);
    const int rings = Profile().Rings;
    EXPECT_FALSE(InboxManager::ClaimPrize(InboxManager::GetItem(0)));
    EXPECT_EQ(InboxManager::NumItems(), 1);

    RunUntil([] { return Vendor::Instance()->IsLoaded(); });
    EXPECT_TRUE(InboxManager::ClaimPrize(InboxManager::GetItem(0)));
    EXPECT_EQ(InboxManager::NumItems(), 0);
    EXPECT_EQ(Profile().Rings, rings + 30);
}

} // namespace
