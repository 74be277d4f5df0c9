#pragma once

#include "core/systems/MonoSingleton.h"
#include "runner/character/TeamSwapCharacterInformation.h"
#include "shell/CharacterDefines.h"

namespace Zephrun {

// Holds the display information of every character.
// PENDING: CharacterInformationController, CharacterLoader. It must load the information on creation.
class CharacterInformationController : public MonoSingleton<CharacterInformationController> {
    REFLECTED
public:
    // Returns null for a type without an entry.
    TeamSwapCharacterInformation* GetTeamSwapCharacterInformation(CharacterDefines::Type type) const {
        const auto index = static_cast<std::size_t>(type);
        return index < m_characterInfoDictionary.size() ? m_characterInfoDictionary[index].Get() : nullptr;
    }

    std::vector<Ref<TeamSwapCharacterInformation>> m_characterInfoDictionary; // indexed by character type
};

} // namespace Zephrun
