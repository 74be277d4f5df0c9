#include "profile/inbox/InboxManager.h"

#include "platform/text/Format.h"
#include "profile/PlayerState.h"
#include "shell/text/LanguageStringIdentifier.h"
#include "tests/GameTest.h"

namespace {

using namespace Zephrun;

using Inbox = GameTest;

TEST_F(Inbox, StoresEachPrizeBoxAsAnItemOfItsOwn) {
    using enum LanguageStringIdentifier;
    Start();
    InboxManager::AddItem(INBOX_DEFAULT_TITLE, INBOX_DEFAULT_MESSAGE, "GoldRing", 30);
    InboxManager::AddItem(INBOX_DEFAULT_TITLE, INBOX_DEFAULT_MESSAGE, "GoldBox", 2);
    Restart();

    std::string items;
    for (const InboxManager::InboxItem& item : PlayerState::Instance()->LocalInboxItems)
        items += platform::Format("{0}: {1} {2}|", item.MessageID, item.RewardInteger, item.ProductId);
    EXPECT_EQ(items, "0: 30 GoldRing|-1: 1 GoldBox|-2: 1 GoldBox|");
    EXPECT_EQ(PlayerState::Instance()->NextInboxId, 3);
}

} // namespace
