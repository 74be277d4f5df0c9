#include "shell/text/CorvaneEnumExtensions.h"

#include "platform/text/Format.h"

namespace Zephrun {
namespace {

// Two names with one hash would be two equal cases, which do not compile.
std::string_view NameOf(LanguageStringIdentifier identifier) {
    switch (identifier) {
    case LanguageStringIdentifier::None:
        return "None";
#define TEXT(name)                                                                                           \
    case LanguageStringIdentifier::name:                                                                     \
        return #name;
#define TEXT_AS(name, tableName) TEXT(name)
#include "shell/text/LanguageStringIdentifiers.inc"
#undef TEXT
#undef TEXT_AS
    }
    return {};
}

} // namespace

std::string CorvaneEnumExtensions::GetString(LanguageStringIdentifier identifier) {
    const std::string_view name = NameOf(identifier);
    if (!name.empty()) return std::string(name);
    return platform::Format("0x{0:X8}", static_cast<uint32_t>(identifier));
}

std::optional<LanguageStringIdentifier>
CorvaneEnumExtensions::ParseLanguageStringIdentifier(std::string_view name) {
    if (name == "None") return LanguageStringIdentifier::None;
#define TEXT(name)
#define TEXT_AS(member, tableName)                                                                           \
    if (name == #member) return LanguageStringIdentifier::member;
#include "shell/text/LanguageStringIdentifiers.inc"
#undef TEXT
#undef TEXT_AS
    const auto identifier = static_cast<LanguageStringIdentifier>(PQCRC32::GenerateInt(name));
    if (name.empty() || NameOf(identifier) != name) return std::nullopt;
    return identifier;
}

} // namespace Zephrun
