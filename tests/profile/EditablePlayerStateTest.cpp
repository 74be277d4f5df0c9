/*
 * Edits a player's profile through EditablePlayerState and reads the outcome from the PlayerState
 * behind it. Both work on one shared object, so an edit shows at once, and some tests write to the
 * state directly to set up balances or damaged values. GoogleTest builds the fixture anew for each
 * test, so no edits carry over. Many cases lie at the edges: overdrawn balances, overflow, bad
 * indices, duplicates and unmatched keys.
 */
#include "profile/EditablePlayerState.h"

#include "content/sprites/SpriteInstance.h"
#include "profile/ladder/ProgressLadderManager.h"
#include "tests/AllocationCount.h"
#include "tests/platform/EngineTest.h"

namespace {

using namespace Zephrun;

class ProfileEditing : public EngineTest {
protected:
    // Has to stand before m_edit: members are initialised in order of declaration, and m_edit
    // takes this pointer.
    std::shared_ptr<PlayerState> m_state = std::make_shared<PlayerState>();
    PlayerState::EditablePlayerState m_edit{m_state};
};

TEST_F(ProfileEditing, SpendsFreePremiumRingsFirst) {
    const int cases[][5] = {// free, purchased, price, free and purchased afterwards
                            {4, 20, 10, 0, 14},
                            {15, 20, 10, 5, 20},
                            {4, 20, 0, 4, 20},
                            {1, 2, 10, 0, -7}};
    for (const auto& [free, purchased, price, freeLeft, purchasedLeft] : cases) {
        m_state->KorrinRingsFree = free;
        m_state->KorrinRingsPurchased = purchased;
        // With 4 free, 20 purchased and a price of 10, the free ones go and 20 - 6 = 14 remain. A
        // price above both is not refused: 1 and 2 leave 0 and 2 - 9 = -7, so affordability is up
        // to the caller.
        m_edit.SpendKorrinRings(price);
        EXPECT_EQ(m_state->KorrinRingsFree, freeLeft);
        EXPECT_EQ(m_state->KorrinRingsPurchased, purchasedLeft);
    }
}

TEST_F(ProfileEditing, AddXPClampsToTheLadderRange) {
    constexpr int32_t most = std::numeric_limits<int32_t>::max();
    m_edit.AddXP(100);
    // 100 plus the largest int32_t does not fit into 32 bits, yet the result is the maximum and
    // not a wrapped negative number.
    m_edit.AddXP(most);
    EXPECT_EQ(m_state->XP, ProgressLadderManager::GetMaxXP()) << "a large grant is no loss";
    m_edit.AddXP(-most);
    m_edit.AddXP(-most);
    EXPECT_EQ(m_state->XP, 0);
    // SetXP stores what it is given; the clamping belongs to AddXP.
    m_edit.SetXP(-5);
    EXPECT_EQ(m_state->XP, -5);
}

TEST_F(ProfileEditing, SlotsHandleInvalidIndicesAndValues) {
    const std::shared_ptr<SpriteInstance> sprite =
        std::make_shared<ConsumableSpriteInstance>(Object::Make("sprite").Add<ConsumableSprite>(), nullptr);
    // The second array gives an inventory index per slot. 3 is outside the inventory of two, so
    // slot 1 counts as empty, and a search for -1 finds it before slot 2.
    m_edit.SetSpriteInventory(std::array{sprite, sprite}, std::array{1, 3, -1});
    EXPECT_EQ(m_state->SpriteSlots[0], 1);
    EXPECT_EQ(m_state->GetSpriteInventoryIndexInSlot(1), -1);
    EXPECT_EQ(m_state->GetSlotForSpriteInventoryIndex(-1), 1);
    EXPECT_EQ(m_state->GetSlotForSpriteInventoryIndex(0), -1);

    m_edit.SetSpriteSlotUnlocked(1, true);
    m_edit.SetSpriteSlotUnlocked(5, true);
    m_edit.SetSpriteSlotUnlocked(-1, true);
    EXPECT_TRUE(m_state->GetSpriteSlotUnlocked(1));
    EXPECT_FALSE(m_state->GetSpriteSlotUnlocked(5));

    using Type = CharacterDefines::Type;
    m_edit.SetCharacterSlots(std::array{Type::None, Type::Pella, Type::Velko});
    EXPECT_EQ(m_state->GetCharacterSlot(1), Type::Pella);
    m_state->CharacterSlots[1] = 77; // from a damaged profile
    // -1 and 3 are no slots, and slot 1 holds a number that is no character; each reads as None.
    for (const int slot : {-1, 1, 3}) EXPECT_EQ(m_state->GetCharacterSlot(slot), Type::None) << slot;
}

TEST_F(ProfileEditing, LevelsAreStoredPerCharacterAndReadWithoutAllocating) {
    using Type = CharacterDefines::Type;
    CharacterState pella;
    pella.SetUpgradeLevel(2);
    pella.IncreaseUpgradeLevel();
    m_edit.SetCharacterState(Type::Pella, pella);
    EXPECT_TRUE(m_state->CharacterStates.contains("Pella"));

    // Counting starts after the setup, which may allocate; the two reads may not, even for Velko,
    // who has no entry.
    const AllocationCount allocations;
    EXPECT_EQ(m_state->GetCharacterState(Type::Pella), 3);
    EXPECT_EQ(m_state->GetCharacterState(Type::Velko), 0);
    EXPECT_EQ(allocations.SinceStart(), 0);
}

TEST_F(ProfileEditing, ActionsAndEventsIgnoreDuplicatesButClaimedMessagesDoNot) {
    EXPECT_TRUE(m_edit.LogFTUEActionTriggered("step"));
    EXPECT_FALSE(m_edit.LogFTUEActionTriggered("step"));
    m_edit.AddEnteredEvent(7);
    m_edit.AddEnteredEvent(7);
    EXPECT_EQ(m_state->EnteredEvents, std::vector{7});
    m_edit.RemoveEnteredEvent(8);
    m_edit.RemoveEnteredEvent(7);
    EXPECT_TRUE(m_state->EnteredEvents.empty());
    m_edit.RecordClaimedMessage(1);
    m_edit.RecordClaimedMessage(1);
    EXPECT_EQ(m_state->ClaimedRemoteInboxItems.size(), 2u);
}

TEST_F(ProfileEditing, RemovingAnInvalidIndexThrows) {
    for (const int64_t id : {7, 8}) m_edit.RecordClaimedMessage(id);
    // The arguments are positions, not ids: with two messages 2 is the first invalid one, and 0
    // later removes id 7.
    EXPECT_THROW(m_edit.RemoveClaimedMessage(2), OutOfRangeError);
    EXPECT_THROW(m_edit.RemoveClaimedMessage(-1), OutOfRangeError);
    EXPECT_THROW(m_edit.RemoveFromInbox(0), OutOfRangeError);
    m_edit.RemoveClaimedMessage(0);
    EXPECT_EQ(m_state->ClaimedRemoteInboxItems, std::vector<int64_t>{8});
}

TEST_F(ProfileEditing, StatusChangeUpdatesOrRemovesAFriendRequest) {
    using Status = FriendRequestManager::RequestStatus;
    m_edit.AddFriendRequest({-10003, "ABC", Status::Pending});
    m_edit.AddFriendRequest({2, "DEF", Status::Pending});
    // Codes are compared with their case, so "abc" matches nothing and both requests remain.
    m_edit.ChangeFriendRequestStatus("abc", Status::Deleted);
    m_edit.ChangeFriendRequestStatus("ABC", Status::Sent);
    ASSERT_EQ(m_state->FriendsRequests.size(), 2u);
    // The change to Sent has also turned the id from -10003 into 0.
    EXPECT_EQ(m_state->FriendsRequests[0].RequestId, 0);
    EXPECT_EQ(m_state->FriendsRequests[0].RequestCurrentStatus, Status::Sent);
    m_edit.ChangeFriendRequestStatus("ABC", Status::Accepted);
    EXPECT_EQ(m_state->FriendsRequests.at(0).FriendCode, "DEF");
}

TEST_F(ProfileEditing, FirstTicketAdvertStartsTheTimeWindow) {
    m_edit.SetWatchedLastTicketRefresh(DateTime(TimeSpan(1)));
    // The later advert raises the count but leaves the stored time alone.
    m_edit.SetWatchedLastTicketRefresh(DateTime(TimeSpan(2)));
    EXPECT_EQ(m_state->LastWatchedTicketAd, DateTime(TimeSpan(1)));
    EXPECT_EQ(m_state->NumTicketAdsUsed, 2);
}

TEST_F(ProfileEditing, NotificationSettingsAreStoredAsBitFlags) {
    using Type = NotificationManager::NotificationType;
    m_edit.SetNotificationEnabled(Type::PushNotifications, true);
    m_edit.SetNotificationEnabled(Type::PlayReminder, true);
    m_edit.SetNotificationEnabled(Type::PlayReminder, false);
    // Setting and clearing PlayReminder leaves no trace; what remains is bit 5, that of
    // PushNotifications.
    EXPECT_EQ(m_state->NotificationsEnabledFlags, 1 << 5);
    EXPECT_TRUE(m_state->IsPushNotificationEnabled());
}

} // namespace
