#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <string_view>

#include "shell/TagNames.h"

namespace platform {
class Picture;
}

namespace Zephrun {

class TeamSwapCharacterInformation;
enum class LanguageStringIdentifier : int32_t;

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

    // What pages show of a runner; none where nothing is known of him. A short text goes before a long one.
    static TeamSwapCharacterInformation* GetCharacterInfo(Type type);
    static LanguageStringIdentifier GetLocalisedName(Type type);
    static LanguageStringIdentifier GetLocalisedSignatureAbility(Type type, bool shortDesc, bool longDesc);
    static LanguageStringIdentifier GetLocalisedUpgradeAbility(Type type);
    static LanguageStringIdentifier GetLocalisedScoreMultiplierType(Type type);
    static LanguageStringIdentifier GetLocalisedScoreBonusDescription(Type type, bool shortDesc,
                                                                      bool longDesc);
    static std::shared_ptr<platform::Picture> GetIcon(Type type);
};

} // namespace Zephrun
