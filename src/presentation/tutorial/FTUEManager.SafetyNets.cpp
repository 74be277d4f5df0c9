#include "presentation/tutorial/FTUEManager.h"

#include "profile/PlayerStateWriter.h"
#include "profile/characters/CharacterUnLocks.h"
#include "profile/missions/Mission.h"
#include "profile/missions/MissionManager.h"
#include "profile/prizes/Reward.h"
#include "screens/team/CharacterSelectPage.h"
#include "shell/flow/GameFlow.h"

#include <bit>

namespace Zephrun {
namespace {

// Puts the player's characters into the empty places of the team, and leaves one place free.
void FillTeam(PlayerStateWriter& writer) {
    using Type = CharacterDefines::Type;
    std::array<Type, CharacterDefines::MaxLoadedCharacters> team{};
    for (int32_t slot = 0; slot < std::ssize(team); ++slot)
        team[slot] = PlayerState::Instance()->GetCharacterSlot(slot);
    for (std::size_t type = 1; std::ranges::count(team, Type::None) > 1 && type < CharacterDefines::TypeCount;
         ++type) {
        const auto character = static_cast<Type>(type);
        const bool isMember = std::ranges::find(team, character) != team.end();
        if (!isMember && CharacterUnLocks::GetIsUnlocked(character))
            *std::ranges::find(team, Type::None) = character;
    }
    writer.PlayerState.SetCharacterSlots(team);
}

} // namespace

void FTUEManager::OnFrame() {
    if (!PlayerState::Instance() || GameFlow::IsNull() || GameFlow::RunInProgress()) return;
    CheckFirstPrizeInInbox();
    CheckSecondCharacter();
}

// --- The first prize ---

// The menu tutorial leads the player to the first prize, so there must be one.
void FTUEManager::CheckFirstPrizeInInbox() {
    if (!PlayerState::Instance()->LocalInboxItems.empty() || !IsPhaseActive(Phase::FTUE_Inbox_First_Prize))
        return;
    Mission* mission = MissionManager::NotNull() ? MissionManager::Instance()->GetFTUEMission(0) : nullptr;
    // Without a reward the inbox would stay empty, and each frame would record another transaction.
    if (!mission || !mission->Get<Reward>()) return;
    PlayerStateWriter writer("FTUE Inbox Safety Check ");
    mission->AwardReward(writer);
    writer.Dispose();
}

// --- The second character ---

// A gift may have brought the second character before the player could buy one. It is then in no slot.
void FTUEManager::CheckSecondCharacter() {
    const auto unlocks = static_cast<uint32_t>(PlayerState::Instance()->CharacterUnlocks);
    // The team page has its own copy of the team.
    if (!IsPhaseActive(Phase::FTUE_Character_Purchase) || std::popcount(unlocks) < 2 ||
        CharacterSelectPage::Instance())
        return;
    PlayerStateWriter writer("FTUE second character");
    FillTeam(writer);
    CompletePhaseImmediately(Phase::FTUE_Character_Purchase, writer);
    writer.Dispose();
}

void FTUEManager::FTUEHackSafetyNet(PlayerStateWriter& writer, BitFlags32 activePhases) {
    const int32_t balance = PlayerState::Instance()->KorrinRings();
    if (activePhases.IsSet(static_cast<int32_t>(Phase::FTUE_Character_Purchase)) &&
        balance < LowestCharacterCost)
        writer.PlayerState.AddFreeKorrinRings(LowestCharacterCost - balance);
}

bool FTUEManager::HelpsToPay(int32_t cost) {
    return cost <= LowestCharacterCost && IsPhaseActive(Phase::FTUE_Character_Purchase);
}

void FTUEManager::TopUpRings() {
    if (!IsPhaseActive(Phase::FTUE_Character_Purchase) ||
        PlayerState::Instance()->KorrinRings() >= LowestCharacterCost)
        return;
    PlayerStateWriter writer("FTUE Not enough money check");
    FTUEHackSafetyNet(writer, ActivePhases());
    writer.Dispose();
}

} // namespace Zephrun
