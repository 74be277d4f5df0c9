/*
 * Guards the tutorial's purchase phase from two sides. TopUpRings raises a balance that is too low
 * just before the purchase. OnFrame watches for a profile that already owns two characters, puts
 * owned ones into empty team slots and completes the phase.
 */
#include "presentation/tutorial/CharacterPurchaseTutorial.h"

#include "presentation/tutorial/FTUEManager.h"
#include "profile/PlayerStateWriter.h"
#include "profile/characters/CharacterUnLocks.h"
#include "screens/team/CharacterSelectPage.h"
#include "shell/flow/GameFlow.h"

#include <bit>

namespace Zephrun {

DESCRIBE(CharacterPurchaseTutorial, Component)

using Phase = FTUEManager::Phase;

bool CharacterPurchaseTutorial::PaysFor(int32_t cost) {
    constexpr int32_t highestPrice = 30; // what FTUEManager tops the balance up to
    return cost <= highestPrice && FTUEManager::IsPhaseActive(Phase::FTUE_Character_Purchase);
}

void CharacterPurchaseTutorial::TopUpRings(int32_t cost) {
    // Nothing is written if the price is above 30, the phase is inactive or the balance is enough.
    // With 12 rings, a price of 25 leads to a top-up and a price of 40 does not.
    if (!PaysFor(cost) || PlayerState::Instance()->KorrinRings() >= cost) return;
    PlayerStateWriter writer("FTUE Not enough money check");
    FTUEManager::FTUEHackSafetyNet(writer, FTUEManager::ActivePhases());
    writer.Dispose();
}

// A gift may have brought the second character before the player could buy one. It is then in no slot.
void CharacterPurchaseTutorial::OnFrame() {
    // Each set bit of CharacterUnlocks counts as one character, so binary 101 is enough to go on.
    const PlayerState* profile = PlayerState::Instance();
    if (!profile || std::popcount(static_cast<uint32_t>(profile->CharacterUnlocks)) < 2 ||
        !FTUEManager::IsPhaseActive(Phase::FTUE_Character_Purchase) || GameFlow::IsNull() ||
        GameFlow::IsRunInProgress() ||
        CharacterSelectPage::Instance()) // that page has its own copy of the team
        return;
    using Type = CharacterDefines::Type;
    std::array<Type, CharacterDefines::MaxLoadedCharacters> team{};
    for (int32_t slot = 0; slot < std::ssize(team); ++slot) team[slot] = profile->GetCharacterSlot(slot);
    // Stops once at most one slot is empty. In a team of three with one member, the first unlocked
    // character that is not yet in the team fills one slot, and the other stays empty.
    for (std::size_t type = 1; std::ranges::count(team, Type::None) > 1 && type < CharacterDefines::TypeCount;
         ++type) {
        const auto character = static_cast<Type>(type);
        const bool isMember = std::ranges::find(team, character) != team.end();
        if (!isMember && CharacterUnLocks::GetIsUnlocked(character))
            *std::ranges::find(team, Type::None) = character;
    }
    // The team and the phase go through the same writer. The phase has to end here, or the checks
    // above would let this run again in the next frame.
    PlayerStateWriter writer("FTUE second character");
    writer.PlayerState.SetCharacterSlots(team);
    FTUEManager::CompletePhaseImmediately(Phase::FTUE_Character_Purchase, writer);
    writer.Dispose();
}

} // namespace Zephrun
