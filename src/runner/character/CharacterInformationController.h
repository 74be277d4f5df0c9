#pragma once

#include "core/systems/MonoSingleton.h"
#include "runner/character/TeamSwapCharacterInformation.h"
#include "shell/CharacterDefines.h"

namespace Zephrun {

// Loads the display information of every character once, and keeps it.
class CharacterInformationController : public MonoSingleton<CharacterInformationController> {
    REFLECTED
public:
    // Returns null for a type without an entry.
    TeamSwapCharacterInformation* GetTeamSwapCharacterInformation(CharacterDefines::Type type) const {
        const auto index = static_cast<std::size_t>(type);
        return index < m_characterInfoDictionary.size() ? m_characterInfoDictionary[index].Get() : nullptr;
    }

protected:
    void OnCreate() override;

private:
    TeamSwapCharacterInformation* LoadInformation(CharacterDefines::Type type);

    std::array<Ref<TeamSwapCharacterInformation>, CharacterDefines::TypeCount> m_characterInfoDictionary;
};

} // namespace Zephrun
