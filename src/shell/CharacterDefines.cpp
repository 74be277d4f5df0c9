#include "shell/CharacterDefines.h"

#include <algorithm>
#include <iterator>

#include "platform/text/Unicode.h"

namespace Zephrun {
namespace {

constexpr std::string_view Names[] = {"None",
#define CHARACTER(name) #name,
                                      CHARACTERS(CHARACTER)
#undef CHARACTER
};

// Empty for None, and for a type that a damaged profile or a server made up.
std::string_view NameOf(CharacterDefines::Type type) {
    const auto index = static_cast<size_t>(type);
    return index > 0 && index < std::size(Names) ? Names[index] : std::string_view();
}

std::string Join(std::string_view prefix, std::string_view name) {
    return name.empty() ? std::string() : std::string(prefix).append(name);
}

} // namespace

CharacterDefines::Type CharacterDefines::GetCharacterTypeFromString(std::string_view name) {
    const auto found = std::find(std::begin(Names), std::end(Names), name);
    return found == std::end(Names) ? Type::None : static_cast<Type>(found - std::begin(Names));
}

std::string CharacterDefines::GetProductName(Type type) { return Join("Character", NameOf(type)); }

std::string CharacterDefines::GetSceneName(Type type) {
    return Join("s_character_", platform::ToLower(NameOf(type)));
}

} // namespace Zephrun
