#pragma once

#include <cstdint>
#include <string>
#include <string_view>

#include "shell/TagNames.h"

namespace Zephrun {

// The runners. Their names are data: profiles, products, scenes and tracking are keyed by them.
class CharacterDefines {
public:
    enum class Type : int32_t { None, Velko, Fenlo, Brakka, Pella, Wyndie, Umbrik, Crocan };

    static constexpr int MaxLoadedCharacters = 3;
    static constexpr std::string_view CharacterRootTag = TagNames::CharacterRoot;

    // The ids count from 0; None has -1.
    static constexpr int32_t GetCharacterID(Type type) { return static_cast<int32_t>(type) - 1; }
    static constexpr Type GetCharacterTypeFromID(int32_t id) { return static_cast<Type>(id + 1); }

    // None for a text that is not exactly a runner's name.
    static Type GetCharacterTypeFromString(std::string_view name);

    // Empty for None.
    static std::string GetProductName(Type type);
    static std::string GetBundleName(Type type) { return GetProductName(type); }
    static std::string GetSceneName(Type type);
};

} // namespace Zephrun
