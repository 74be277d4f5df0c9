#include "shell/CharacterDefines.h"

#include "platform/reflection/Describe.h"

DESCRIBE_ENUM(Zephrun::CharacterDefines::Type, None, Velko, Fenlo, Brakka, Pella, Wyndie, Umbrik, Crocan)

namespace Zephrun {
namespace {

// Empty for None, and for a type that a damaged profile or a server made up.
std::string Compose(std::string_view prefix, CharacterDefines::Type type) {
    const std::string_view name = platform::EnumName(type);
    if (type == CharacterDefines::Type::None || name.empty()) return {};
    return std::string(prefix).append(name);
}

} // namespace

CharacterDefines::Type CharacterDefines::GetCharacterTypeFromString(std::string_view name) {
    return platform::ParseEnum<Type>(name).value_or(Type::None);
}

std::string CharacterDefines::GetProductName(Type type) { return Compose("Character", type); }

std::string CharacterDefines::GetSceneName(Type type) {
    return platform::ToLower(Compose("s_character_", type));
}

} // namespace Zephrun
