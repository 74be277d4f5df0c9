/*
 * Turns character types into the names of products and scenes, parses them back from strings, and
 * looks up their display data. The names derive from the reflected enum, while display data comes
 * from the CharacterInformationController through GetCharacterInfo. Both paths answer an unknown
 * character with an empty or default value.
 */
#include "shell/CharacterDefines.h"

#include "platform/reflection/Describe.h"
#include "runner/character/CharacterInformationController.h"

// These spellings are the source of the product and scene names, so renaming one changes those
// keys too.
DESCRIBE_ENUM(Zephrun::CharacterDefines::Type, None, Velko, Fenlo, Brakka, Pella, Wyndie, Umbrik, Crocan)

namespace Zephrun {
namespace {

// Returns an empty string for None, and for an unknown type from a damaged profile or from the server.
std::string Compose(std::string_view prefix, CharacterDefines::Type type) {
    const std::string_view name = platform::EnumName(type);
    // None has a name of its own in the enum, so without this test it would give "CharacterNone".
    if (type == CharacterDefines::Type::None || name.empty()) return {};
    return std::string(prefix).append(name);
}

using Information = TeamSwapCharacterInformation;

// The member pointer selects which field to copy. Without information the result is a
// value-initialised Field: a null pointer, or the identifier 0.
template <class Field>
Field Read(CharacterDefines::Type type, Field Information::*field) {
    const Information* information = CharacterDefines::GetCharacterInfo(type);
    return information ? information->*field : Field();
}

} // namespace

CharacterDefines::Type CharacterDefines::GetCharacterTypeFromString(std::string_view name) {
    // The text "None" and an unknown name give the same result, so callers cannot tell them apart.
    return platform::ParseEnum<Type>(name).value_or(Type::None);
}

std::string CharacterDefines::GetProductName(Type type) { return Compose("Character", type); }

// Velko gives "s_character_velko"; the empty string for None stays empty.
std::string CharacterDefines::GetSceneName(Type type) {
    return platform::ToLower(Compose("s_character_", type));
}

TeamSwapCharacterInformation* CharacterDefines::GetCharacterInfo(Type type) {
    const CharacterInformationController* controller = CharacterInformationController::Instance();
    // The controller may not exist, so callers that use the pointer directly must check for null,
    // as Read does.
    return controller ? controller->GetTeamSwapCharacterInformation(type) : nullptr;
}

LanguageStringIdentifier CharacterDefines::GetLocalisedName(Type type) {
    return Read(type, &Information::m_name);
}

LanguageStringIdentifier CharacterDefines::GetLocalisedSignatureAbility(Type type, bool shortDesc,
                                                                        bool longDesc) {
    if (shortDesc) return Read(type, &Information::m_abilityShortDescription);
    // With both flags false, this is the standard description.
    return Read(type, longDesc ? &Information::m_abilityLongDescription : &Information::m_abilityDescription);
}

LanguageStringIdentifier CharacterDefines::GetLocalisedUpgradeAbility(Type type) {
    return Read(type, &Information::m_abilityUpgradeDescription);
}

LanguageStringIdentifier CharacterDefines::GetLocalisedScoreMultiplierType(Type type) {
    return Read(type, &Information::m_scoreMultiplierType);
}

LanguageStringIdentifier CharacterDefines::GetLocalisedScoreBonusDescription(Type type, bool shortDesc,
                                                                             bool longDesc) {
    if (shortDesc) return Read(type, &Information::m_scoreBonusShortDescription);
    return Read(type,
                longDesc ? &Information::m_scoreBonusLongDescription : &Information::m_scoreBonusDescription);
}

std::shared_ptr<Picture> CharacterDefines::GetIcon(Type type) {
    return Read(type, &Information::m_characterButtonImage);
}

} // namespace Zephrun
