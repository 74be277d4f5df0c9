/*
 * Drives the inbox page through claiming, reading and following letters, and checks the profile,
 * the screen and the XP counter after each step. Letters come from two sources: Give adds local
 * items through InboxManager, Receive hands over the server's whole list of messages. A claim
 * changes the profile at once, while the prize is revealed about a second later, so many tests
 * look at both moments. Open has to come before Page(), and an opened page keeps claimed letters
 * until its list is built again.
 */
#include "screens/inbox/InboxMenu.h"

#include "core/events/PQEventDispatch.h"
#include "platform/interface/Pressable.h"
#include "profile/PlayerState.h"
#include "profile/PlayerStateDictionary.h"
#include "profile/PlayerStateWriter.h"
#include "profile/SpriteInventory.h"
#include "profile/characters/CharacterUnLocks.h"
#include "profile/inbox/InboxManager.h"
#include "screens/inbox/InboxBanner.h"
#include "screens/landing/MenuHud.h"
#include "server/ServerDispatchMessages.h"
#include "shell/text/LanguageStringIdentifier.h"
#include "shell/text/PQLanguage.h"
#include "tests/GameTest.h"
#include "ui/dialogs/SpriteDropDialog.h"
#include "ui/stacks/DialogSystem.h"
#include "ui/stacks/MenuSystem.h"

#include <set>

namespace {

using namespace Zephrun;

// Counts the requests to pause the XP counter.
class PauseCounter : public Component {
    REFLECTED
public:
    // Goes up by one for each pause and down by one for each release, so 0 means that every pause
    // was matched or reset, and 2 would mean that two claims are still holding the counter.
    int Outstanding = 0;

protected:
    void OnCreate() override {
        PQEventDispatch::RegisterInterest(EventNames::OnPauseXP, this);
        PQEventDispatch::RegisterInterest(EventNames::OnPauseCounterReset, this);
    }

private:
    void Event_OnPauseXP(bool isPaused) { Outstanding += isPaused ? 1 : -1; }
    void Event_OnPauseCounterReset() { Outstanding = 0; }
};
// The handlers have to be listed here, because RegisterInterest is given only the event and the
// object, not a function.
DESCRIBE(PauseCounter, Component, Event_OnPauseXP, Event_OnPauseCounterReset)

class InboxPage : public GameTest {
protected:
    using enum LanguageStringIdentifier;

    InboxPage() { Start(); }

    static void Give(const char* product, int quantity = 1) {
        InboxManager::AddItem(INBOX_DEFAULT_TITLE, INBOX_DEFAULT_MESSAGE, product, quantity);
    }
    // Opens the companions, without which no box contains one.
    static void ReachLevelThree() {
        PlayerStateWriter writer("The test's XP");
        writer.PlayerState.AddXP(200);
        writer.Dispose();
    }
    void Open() {
        MenuSystem::Instance()->MoveToPage(MenuPageIdentifier::inbox);
        WaitForPages();
    }
    static void Receive(std::vector<MessageItem> messages) {
        ServerDispatchMessages::Instance()->ReceiveMessages(std::move(messages));
    }
    static DialogSystem& Dialogs() { return *DialogSystem::Instance(); }
    // The cast is unchecked, so this may be called only while the inbox is the current menu page.
    static const InboxMenu& Page() { return *static_cast<InboxMenu*>(MenuSystem::Instance()->CurrentPage()); }
    static int Banners() { return static_cast<int>(Scenes::FindObject("letters")->Children().size()); }
};

TEST_F(InboxPage, RevealsEachPrizeOnceAndInOrder) {
    auto& pauses = Object::Make("pauses").Add<PauseCounter>();
    Give("XP", 20);
    // Read after the letter is given, so that the later difference of 20 comes from the claim
    // alone.
    const int xp = PlayerState::Instance()->XP;
    Open();
    Press("claim");
    Lift();
    EXPECT_FALSE(IsVisible("claim"));
    EXPECT_EQ(PlayerState::Instance()->XP, xp + 20);
    EXPECT_EQ(InboxManager::NumItems(), 0);
    EXPECT_EQ(pauses.Outstanding, 1);
    // The XP are already in the profile, but the icon shows only between 0.8 s and 1.2 s after the
    // claim. The counter stays paused until then, so that it does not run ahead of the reveal.
    RunFor(0.8);
    EXPECT_FALSE(IsVisible("experience"));
    RunFor(0.4);
    EXPECT_TRUE(IsVisible("experience"));
    EXPECT_EQ(pauses.Outstanding, 0);

    // The claimed letter stays until the page is opened again.
    EXPECT_FALSE(Page().InboxEmpty());
    BackAndWait();
    Open();
    EXPECT_TRUE(Page().InboxEmpty());
    EXPECT_TRUE(IsVisible("mailbox"));
}

TEST_F(InboxPage, DisablesTheInboxButtonOfTheMenuBarWhileItIsOpen) {
    TapAndWait("start");
    const auto& button = *MenuHud::Instance()->Owner().FindDescendant("inbox")->Get<platform::Pressable>();
    Open();
    EXPECT_FALSE(button.interactable);
    BackAndWait();
    EXPECT_TRUE(button.interactable);
}

TEST_F(InboxPage, ACourierWhomThePlayerHasAlreadyBringsHisPrice) {
    Give("CharacterPella");
    Give("CharacterPella");
    Open();
    TapAndWait("claim");
    RunFor(4);
    EXPECT_TRUE(CharacterUnLocks::GetIsUnlocked(CharacterDefines::Type::Pella));
    EXPECT_EQ(PlayerState::Instance()->KorrinRings(), 0);
    // Whatever the first claim opened has to be closed before the second letter can be tapped. The
    // first one unlocks Pella and pays nothing, the second finds him unlocked and pays 90.
    DialogSystem::Instance()->CloseAllPages();
    WaitForPages();
    TapAndWait("claim");
    RunFor(1);
    EXPECT_EQ(PlayerState::Instance()->KorrinRings(), 90);
    EXPECT_TRUE(Shows("|90|")) << ScreenText();
    Photograph("build/owned_courier.png");
}

TEST_F(InboxPage, IntroducesNewCompanionsOneAfterTheOther) {
    ReachLevelThree();
    Give("SpriteBox");
    Give("SpriteBox");
    Open();
    Tap("claim");
    Tap("claim");
    EXPECT_EQ(SpriteInventory::GetNumSprites(), 2);
    RunFor(1);
    EXPECT_TRUE(Dialogs().Empty()); // the icon comes first
    // Holds pointers, so two companions of the same kind still count as two, while one that is
    // introduced twice counts once and fails the check for 2.
    std::set<std::shared_ptr<SpriteInstance>> introduced;
    for (int i = 0; i < 2; ++i) {
        RunUntil([] { return !Dialogs().Empty(); }, 3);
        WaitForPages();
        EXPECT_EQ(Dialogs().CurrentPageID(), DialogPageIdentifier::sprite_drop_dialog);
        introduced.insert(static_cast<SpriteDropDialog&>(*Dialogs().CurrentPage()).SpriteWon());
        Dialogs().CloseCurrentPage();
        WaitForPages();
    }
    EXPECT_EQ(introduced.size(), 2);
    RunFor(2);
    EXPECT_TRUE(Dialogs().Empty());
}

TEST_F(InboxPage, OpensMessagesAndLinksAndForgetsThem) {
    Receive({{.m_messageId = 3,
              .m_messageType = MessageItem::Admin,
              .m_messageFlags = MessageItem::IsLocalised,
              .m_messageCaption = "News",
              .m_messageBody = "The wind has turned."}});
    Open();
    TapAndWait("open");
    EXPECT_TRUE(ScreenText().ends_with("News|The wind has turned.|好的|")) << ScreenText();
    TapAndWait("close");
    EXPECT_FALSE(IsVisible("open"));
    EXPECT_EQ(InboxManager::NumItems(), 0);

    BackAndWait();
    // This item carries a menu page instead of a product: opening it leads to that page and
    // removes the item, just as reading does with a message.
    InboxManager::AddItem(INBOX_SPRITE_DROP_TITLE, INBOX_SPRITE_DROP_DESC, MenuPageIdentifier::sprite_drop);
    Open();
    TapAndWait("open");
    EXPECT_EQ(MenuSystem::Instance()->CurrentPageID(), MenuPageIdentifier::sprite_drop);
    EXPECT_EQ(InboxManager::NumItems(), 0);
}

TEST_F(InboxPage, ScrollsALongMessage) {
    std::string text;
    for (int line = 0; line < 100; ++line) text += "The wind has turned.\n";
    Receive({{.m_messageId = 3,
              .m_messageType = MessageItem::Admin,
              .m_messageFlags = MessageItem::IsLocalised,
              .m_messageBody = text}});
    Open();
    TapAndWait("open");
    TapAndWait("close"); // fails if the button is off the screen
    EXPECT_TRUE(Dialogs().Empty());
}

TEST_F(InboxPage, ALetterWithAGiftCanBeReadBeforeAndAfterTheGiftIsClaimed) {
    const std::string text = "The wind has turned, the kites are up, and all lanterns of the town are lit. "
                             "Come to the windmill before nightfall, and bring your friends.";
    Receive({{.m_messageId = 3,
              .m_messageType = MessageItem::Admin,
              .m_messageFlags = MessageItem::IsLocalised,
              .m_giftProductId = "GoldRing",
              .m_giftQuantity = 50,
              .m_messageCaption = "News",
              .m_messageBody = text}});
    Open();
    EXPECT_TRUE(Shows("|…|"));
    // The first pass reads the letter while the gift is waiting, then claims it. The second reads
    // it again with the inbox already at 0 items, so the page must keep the text by itself.
    for (const int unread : {1, 0}) {
        TapAndWait("texts");
        EXPECT_TRUE(ScreenText().ends_with("News|" + text + "|好的|")) << ScreenText();
        TapAndWait("close");
        EXPECT_EQ(InboxManager::NumItems(), unread);
        if (unread) Tap("claim");
    }
}

TEST_F(InboxPage, ShowsALateGiftAndDoesNotCelebrateItOnceWithdrawn) {
    Open();
    EXPECT_TRUE(Page().InboxEmpty());
    Receive({{.m_messageId = 3,
              .m_messageType = MessageItem::Admin,
              .m_messageFlags = MessageItem::IsLocalised,
              .m_giftProductId = "GoldRing",
              .m_giftQuantity = 50}});
    RunFor(0.1);
    EXPECT_TRUE(IsVisible("claim"));
    // An empty list withdraws the gift while its letter is still on the page. The tap then hits a
    // claim button with nothing behind it, which must neither pay, nor stamp the letter, nor
    // reveal a prize.
    Receive({});
    const int rings = PlayerState::Instance()->Rings;
    Tap("claim");
    EXPECT_FALSE(IsVisible("postmark"));
    RunFor(2);
    EXPECT_FALSE(IsVisible("goldRings"));
    EXPECT_EQ(PlayerState::Instance()->Rings, rings);
    EXPECT_TRUE(Page().InboxEmpty());
}

TEST_F(InboxPage, FollowsADownloadedProfile) {
    auto& pauses = Object::Make("pauses").Add<PauseCounter>();
    Give("XP", 20);
    Open();
    Tap("claim");
    RunFor(1.5);
    Give("XP", 30);
    Give("GoldRing", 50);
    // A copy, which keeps the product "GoldRing" after the profile is replaced. Item 1 of the
    // downloaded profile is a "KorrinRing", so claiming with the copy has to fail and leave both
    // items in place.
    const InboxManager::InboxItem rings = InboxManager::GetItem(1);

    // Another device has used the ids for other items.
    PlayerState downloaded = *PlayerState::Instance();
    downloaded.LocalInboxItems[1].ProductId = "KorrinRing";
    PlayerState::Submit(PlayerStateDictionary::FromPlayerState(downloaded));
    EXPECT_FALSE(InboxManager::ClaimPrize(rings));
    EXPECT_EQ(InboxManager::NumItems(), 2);

    RunFor(0.1);
    // Three letters were on the way, but the claimed one of 20 XP goes when the list is rebuilt
    // from the new profile.
    EXPECT_EQ(Banners(), 2);
    EXPECT_EQ(pauses.Outstanding, 0);
    const int korrinRings = PlayerState::Instance()->KorrinRings();
    // The two taps claim the 30 XP, which pause the counter, and the swapped item, which pays its
    // 50 in Korrin rings instead of gold ones.
    Tap("claim");
    Tap("claim");
    EXPECT_EQ(PlayerState::Instance()->KorrinRings(), korrinRings + 50);
    EXPECT_EQ(pauses.Outstanding, 1);

    // The list is rebuilt before the XP are revealed.
    InboxManager::Instance()->IsUpdated = true;
    // Far too short for the reveal, which would release the counter. The rebuild removes the
    // letter that was to do so, and has to release the pause itself.
    RunFor(0.1);
    EXPECT_EQ(pauses.Outstanding, 0);
    EXPECT_TRUE(Page().InboxEmpty());
}

TEST_F(InboxPage, ListsTwentyLettersAndTheNextForEachThatIsClaimed) {
    for (int i = 0; i < 25; ++i) Give("GoldRing", 10 * (i + 1));
    const int rings = PlayerState::Instance()->Rings;
    Open();
    EXPECT_EQ(Banners(), 20);
    EXPECT_EQ(Page().TotalInboxMessages(), 25);
    EXPECT_TRUE(IsVisible("inboxBadge"));
    EXPECT_EQ(CountAllocations(0.5), 0);

    // From the last letter up.
    while (true) {
        // Looked up again on every turn, because each claim makes room for a letter that had no
        // banner yet. The claimed ones stay on the page and are filtered out; the loop ends when
        // none is left to claim.
        std::vector<InboxBanner*> banners = Scenes::FindAll<InboxBanner>();
        std::erase_if(banners, [](const InboxBanner* banner) { return banner->IsClaimed(); });
        if (banners.empty()) break;
        banners.back()->ClaimPrize();
        RunFor(0.1);
    }
    EXPECT_EQ(InboxManager::NumItems(), 0);
    // The gifts are 10, 20 and so on up to 250, so together 10 * 325 = 3250 rings.
    EXPECT_EQ(PlayerState::Instance()->Rings, rings + 10 * 25 * 26 / 2);
}

TEST_F(InboxPage, KeepsAGiftThatOnlyANewerGameKnows) {
    Receive({{.m_messageId = 3,
              .m_messageType = MessageItem::Admin,
              .m_messageFlags = MessageItem::IsLocalised,
              .m_giftProductId = "Moon",
              .m_giftQuantity = 1,
              .m_messageCaption = "News"}});
    Open();
    // An unknown product has to end in a notice, with the letter still claimable and unstamped, so
    // that the gift is not lost.
    TapAndWait("claim");
    EXPECT_TRUE(Shows("|还不能领取|")) << ScreenText();
    TapAndWait("confirmAndClose");
    EXPECT_TRUE(IsVisible("claim"));
    EXPECT_FALSE(IsVisible("postmark"));
    EXPECT_EQ(InboxManager::NumItems(), 1);
}

// A pack of the store has a name of its own.
TEST_F(InboxPage, NamesAPackOfTheStore) {
    Give("KorrinRingPack1");
    Open();
    Tap("claim");
    RunFor(1.5);
    EXPECT_TRUE(IsVisible("korrinRings"));
    EXPECT_TRUE(ScreenText().find(PQLanguage::GetText(STORE_KRR_BUNDLE_1)) != std::string::npos)
        << ScreenText();
}

} // namespace
