/*
 * Checks which characters a player owns, and what happens around unlocking and locking one.
 * Ownership is a bit mask in the profile. UnLock counts and announces a character through an event
 * before it sets the bit, so handlers still see the old state and may themselves unlock more.
 */
#include "profile/characters/CharacterUnLocks.h"

#include "tests/profile/ProfileTest.h"

namespace Zephrun {
namespace {

using Runner = CharacterDefines::Type;

// Passes the event on to a function that the test supplies. OnUnlock must be set before an event
// arrives, because calling an empty std::function throws.
class UnlockListener : public Component {
    REFLECTED
public:
    std::function<void(PlayerStateWriter&)> OnUnlock;

private:
    void Event_OnUnlockCharacter(PlayerStateWriter& writer) { OnUnlock(writer); }
};
DESCRIBE(UnlockListener, Component, Event_OnUnlockCharacter)

class CharacterUnLocksTest : public ProfileTest {
protected:
    // The component gets a frame before the save is loaded, so it is already running when the
    // profile arrives.
    CharacterUnLocksTest() {
        Object::Make("unlocks").Add<CharacterUnLocks>();
        RunFrames(1);
        Load();
    }

    static void Listen(std::function<void(PlayerStateWriter&)> onUnlock) {
        auto& listener = Object::Make("listener").Add<UnlockListener>();
        listener.OnUnlock = std::move(onUnlock);
        PQEventDispatch::RegisterInterest(EventNames::OnUnlockCharacter, &listener);
    }
};

TEST_F(CharacterUnLocksTest, ANewPlayerOwnsOnlyVelkoWhoRunsInTheMiddle) {
    // Velko is bit 0 of the mask.
    EXPECT_EQ(Live().CharacterUnlocks, 1);
    EXPECT_EQ(
        (std::array{Live().GetCharacterSlot(0), Live().GetCharacterSlot(1), Live().GetCharacterSlot(2)}),
        (std::array{Runner::None, Runner::Velko, Runner::None}));
    EXPECT_TRUE(CharacterUnLocks::GetIsUnlocked(Runner::None));
    EXPECT_FALSE(CharacterUnLocks::GetIsUnlocked(Runner::Fenlo));
}

TEST_F(CharacterUnLocksTest, EveryUnlockIsCountedAndAnnouncedBeforeItTakesEffect) {
    std::vector<bool> seen;
    Listen([&](PlayerStateWriter&) { seen.push_back(CharacterUnLocks::GetIsUnlocked(Runner::Crocan)); });
    PlayerStateWriter writer("Unlock");
    // None is neither counted nor announced. Crocan is announced both times, first while still
    // locked and then when already owned, which gives false and true and a count of 2.
    for (const Runner runner : {Runner::Crocan, Runner::None, Runner::Crocan})
        CharacterUnLocks::UnLock(runner, writer);
    EXPECT_EQ(seen, (std::vector{false, true}));
    EXPECT_EQ(Live().CharacterUnlocks, 0b1000001);
    EXPECT_EQ(PlayerStats::GetStat(PlayerStats::Stat::CharactersUnlocked_TotalProfile), 2);
}

TEST_F(CharacterUnLocksTest, ACharacterThatAHandlerUnlocksIsKept) {
    bool isFirst = true;
    Listen([&](PlayerStateWriter& writer) {
        // The inner UnLock sends the event again, so the flag prevents endless recursion.
        if (std::exchange(isFirst, false)) CharacterUnLocks::UnLock(Runner::Brakka, writer);
    });
    PlayerStateWriter writer("Unlock");
    CharacterUnLocks::UnLock(Runner::Fenlo, writer);
    // Bits 0 to 2 are Velko, Brakka and Fenlo. UnLock must read the mask after the handlers have
    // run, since writing back an earlier copy would lose Brakka.
    EXPECT_EQ(Live().CharacterUnlocks, 0b111);
}

TEST_F(CharacterUnLocksTest, LockingRecordsItsOwnTransaction) {
    // Lock takes no writer, so it has to open and record a transaction itself.
    CharacterUnLocks::Lock(Runner::Velko);
    EXPECT_EQ(Live().CharacterUnlocks, 0);
    EXPECT_EQ(Pending().back(), "CharacterUnlocks");
}

} // namespace
} // namespace Zephrun
