/*
 * Changes which characters the player owns and who is in the team. The switches derive their state
 * from the profile each time instead of storing it: CurrentState decides both what a press does
 * and what the label says. Unlocking and locking go through two shared helpers, and locking also
 * takes the character out of the team. The purchase switches wrap the same helpers in a
 * transaction that moves the rings.
 */
#include "debug/menu/profile/CharacterHandlers.h"

#include "platform/text/Format.h"
#include "platform/text/Unicode.h"
#include "profile/PlayerStateWriter.h"
#include "profile/characters/CharacterUnLocks.h"

namespace Zephrun {

DESCRIBE(DebugResetToOneChar, DebugButton)
DESCRIBE(DebugUnlockCharsHandler, DebugButton)
DESCRIBE(DebugCharacterToggle, DebugToggle)
DESCRIBE(DebugLockToggle, DebugCharacterToggle)
DESCRIBE(DebugPurchaseToggle, DebugCharacterToggle)
DESCRIBE(ToggleVELKOLockButtonHandler, DebugLockToggle)
DESCRIBE(ToggleFENLOLockButtonHandler, DebugLockToggle)
DESCRIBE(ToggleBRAKKALockButtonHandler, DebugLockToggle)
DESCRIBE(TogglePELLALockButtonHandler, DebugLockToggle)
DESCRIBE(ToggleWYNDIELockButtonHandler, DebugLockToggle)
DESCRIBE(ToggleBRAKKAPurchaseButtonHandler, DebugPurchaseToggle)
DESCRIBE(ToggleFENLOPurchaseButtonHandler, DebugPurchaseToggle)

namespace {

using Courier = CharacterDefines::Type;

void UnlockForFree(Courier character) {
    // Each call is a transaction of its own, so unlocking all characters records one for each of
    // them.
    PlayerStateWriter writer("CharacterUnlocks");
    CharacterUnLocks::UnLock(character, writer);
    writer.Dispose();
}

// A locked character would still run. The landing page puts Velko into a team without members.
void LockAndRemoveFromTeam(Courier character) {
    CharacterUnLocks::Lock(character);
    std::array<Courier, CharacterDefines::MaxLoadedCharacters> team;
    for (int32_t slot = 0; slot < std::ssize(team); ++slot)
        team[slot] = PlayerState::Instance()->GetCharacterSlot(slot);
    // A character outside the team needs no change to the slots, so nothing is written.
    const auto member = std::ranges::find(team, character);
    if (member == team.end()) return;
    *member = Courier::None;
    // Every run begins with the one in the middle.
    if (team[1] == Courier::None) std::swap(team[1], team[team[0] == Courier::None ? 2 : 0]);
    // The middle is filled by now if anyone is left. Locking Brakka turns {Velko, Brakka, Pella}
    // into {None, Velko, Pella}, and {None, Brakka, Pella} into {None, Pella, None}.
    PlayerStateWriter writer("Remove locked character from team");
    writer.PlayerState.SetCharacterSlots(team);
    writer.Dispose();
}

} // namespace

void DebugResetToOneChar::Click() {
    PlayerStateWriter writer("DebugResetToOneChar");
    // Velko goes into the middle slot, the one that a run begins with.
    writer.PlayerState.SetCharacterSlots(std::array{Courier::None, Courier::Velko, Courier::None});
    writer.Dispose();
}

void DebugUnlockCharsHandler::Click() {
    // Starts at 1 to leave out None.
    for (std::size_t type = 1; type < CharacterDefines::TypeCount; ++type)
        UnlockForFree(static_cast<Courier>(type));
}

// --- The switches ---

DebugCharacterToggle::State DebugCharacterToggle::CurrentState() const {
    const PlayerState* profile = PlayerState::Instance();
    // Before the profile is ready the character counts as unaffordable, which makes a purchase
    // switch do nothing.
    if (CharacterUnLocks::IsNull() || !profile) return State::Unaffordable;
    // Ownership is tested before the price, so an owned character can be returned however few
    // rings are left.
    if (CharacterUnLocks::GetIsUnlocked(charType)) return State::Owned;
    // Having exactly the price is enough: 10 rings buy a character that costs 10.
    return profile->KorrinRings() >= characterCostKorrinRings ? State::Affordable : State::Unaffordable;
}

void DebugCharacterToggle::OnFrame() {
    const State state = CurrentState();
    // CurrentState does not return None, the initial m_shownState, so the first frame renews the
    // text; after that just a change does.
    if (std::exchange(m_shownState, state) != state) RedoButtonText();
}

void DebugLockToggle::ChangeState() {
    if (CurrentState() == State::Owned)
        LockAndRemoveFromTeam(charType);
    else
        UnlockForFree(charType);
}

std::string DebugLockToggle::TextForState() const {
    const std::string name = ToUpper(EnumName(charType));
    // For Brakka this gives "LOCK BRAKKA" or "UNLOCK BRAKKA - for FREE!!!".
    return CurrentState() == State::Owned ? "LOCK " + name : Format("UNLOCK {0}{1}", name, m_offer);
}

// The character's change is also recorded as a transaction of its own, within this one.
void DebugPurchaseToggle::ChangeState() {
    // Read once, because the calls below change the answer.
    const State state = CurrentState();
    if (state == State::Unaffordable) return;
    const bool isOwned = state == State::Owned;
    PlayerStateWriter writer(Format("{0} {1}", isOwned ? "Lock" : "Unlock", EnumName(charType)));
    if (isOwned) {
        LockAndRemoveFromTeam(charType);
        // Gives back the price: returning Fenlo adds the 20 rings that buying him takes.
        writer.PlayerState.AddFreeKorrinRings(characterCostKorrinRings);
    } else {
        UnlockForFree(charType);
        writer.PlayerState.SpendKorrinRings(characterCostKorrinRings);
    }
    writer.Dispose();
}

std::string DebugPurchaseToggle::TextForState() const {
    const State state = CurrentState();
    // {0} is the price and {1} the name, whatever their order in the text, as in "BUY FENLO 20
    // KRR".
    const std::string_view text = state == State::Owned        ? "RETURN {1} {0} KRR"
                                  : state == State::Affordable ? "BUY {1} {0} KRR"
                                                               : "{1} UNAFFORDABLE {0} KRR";
    return Format(text, characterCostKorrinRings, ToUpper(EnumName(charType)));
}

} // namespace Zephrun
