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

// The playable characters. Their names are also keys in profiles, products, scene names and telemetry.
class CharacterDefines {
public:
    enum class Type : int32_t { None, Velko, Fenlo, Brakka, Pella, Wyndie, Umbrik, Crocan };

    static constexpr std::size_t TypeCount = 8; // including None
    static constexpr int MaxLoadedCharacters = 3;
    static constexpr std::string_view CharacterRootTag = TagNames::CharacterRoot;

    // Ids start at 0; None has the id -1.
    static constexpr int32_t GetCharacterID(Type type) { return static_cast<int32_t>(type) - 1; }
    static constexpr Type GetCharacterTypeFromID(int32_t id) { return static_cast<Type>(id + 1); }

    // Returns None unless `name` matches a character's name exactly.
    static Type GetCharacterTypeFromString(std::string_view name);

    // These return an empty string for None.
    static std::string GetProductName(Type type);
    static std::string GetBundleName(Type type) { return GetProductName(type); }
    static std::string GetSceneName(Type type);

    // Display data for pages. These return null or None if the character has no information. `shortDesc`
    // takes precedence over `longDesc`.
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
