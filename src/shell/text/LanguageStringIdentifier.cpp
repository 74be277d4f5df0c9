#include "shell/text/LanguageStringIdentifier.h"

#include "platform/reflection/Enumeration.h"

#include <algorithm>
#include <array>

namespace {

constexpr std::array TextIdentifiers = std::to_array<platform::Enumeration::Member>({
    {"None", 0},
#define TEXT(name) TEXT_AS(name, #name)
#define TEXT_AS(name, tableName) {#name, Zephrun::PQCRC32::GenerateInt(tableName)},
#include "shell/text/LanguageStringIdentifiers.Data.inc"
#include "shell/text/LanguageStringIdentifiers.inc"
#undef TEXT
#undef TEXT_AS
});

consteval bool AreTextHashesDistinct() {
    std::array<int64_t, TextIdentifiers.size()> values;
    std::ranges::transform(TextIdentifiers, values.begin(), &platform::Enumeration::Member::Value);
    std::ranges::sort(values);
    return std::ranges::adjacent_find(values) == values.end();
}

static_assert(AreTextHashesDistinct(), "two text identifiers have the same hash");

} // namespace

namespace platform {

const Enumeration& MembersOf(EnumTag<Zephrun::LanguageStringIdentifier>) {
    static const Enumeration enumeration(TextIdentifiers);
    return enumeration;
}

} // namespace platform
