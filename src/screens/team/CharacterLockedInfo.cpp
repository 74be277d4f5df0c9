#include "screens/team/CharacterLockedInfo.h"

#include "profile/PlayerState.h"
#include "runner/character/TeamSwapCharacterInformation.h"
#include "screens/team/CharacterUnlockCostsBinding.h"

namespace Zephrun {

DESCRIBE(CharacterLockedInfo, Component, PlayerLevel)

int32_t CharacterLockedInfo::PlayerLevel() const { return PlayerState::Instance()->GetXPLevel() + 1; }

void CharacterLockedInfo::OnEnable() {
    for (auto* courier : Owner().GetAllInSubtree<CharacterUnlockCostsBinding>()) {
        const auto* information = CharacterDefines::GetCharacterInfo(courier->Character());
        courier->SetIsLocked(information && PlayerLevel() <= information->m_unlocksAtLevel);
    }
}

} // namespace Zephrun
