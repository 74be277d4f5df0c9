#include "presentation/tutorial/FTUEManager.h"

#include "profile/PlayerStateWriter.h"

DESCRIBE_ENUM(Zephrun::FTUEManager::Phase, FTUE_Start, FTUE_Inbox_First_Prize, FTUE_Character_Purchase,
              FTUE_Run_With_Second_Character, FTUE_Sprite_Get_First_Drop, FTUE_Sprite_Equip_First_sprite,
              FTUE_Run_With_Sprite, FTUE_Sprite_Get_Second_Drop, FTUE_Events, FTUE_TurboCharger,
              Tutorial_Gameplay, Tutorial_Brakka, Tutorial_Junction, Tutorial_Grapplex, Tutorial_Umbrik,
              Tutorial_Boss, Tutorial_Crocan)

namespace Zephrun {
namespace {

using Phase = FTUEManager::Phase;

constexpr int32_t recordedPhases =
    static_cast<int32_t>(Phase::FTUE_Sprite_Get_First_Drop) | static_cast<int32_t>(Phase::FTUE_Events);

} // namespace

int32_t FTUEManager::ActivePhases() {
    const PlayerState* profile = PlayerState::Instance();
    return profile ? profile->ActiveFTUEPhases & recordedPhases : 0;
}

int32_t FTUEManager::CompletedPhases() {
    const PlayerState* profile = PlayerState::Instance();
    return ~recordedPhases | (profile ? profile->CompletedFTUEPhases : 0);
}

bool FTUEManager::ActivatePhase(PlayerStateWriter& writer, Phase phase) {
    if (IsPhaseActive(phase) || IsPhaseComplete(phase)) return false;
    writer.PlayerState.SetCompletedFTUEPhases(PlayerState::Instance()->CompletedFTUEPhases |
                                              static_cast<int32_t>(phase));
    return true;
}

} // namespace Zephrun
