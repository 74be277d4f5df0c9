#include "shell/text/LanguageStringIdentifier.h"

#include "platform/reflection/Enumeration.h"

#include <algorithm>
#include <array>

namespace {

using Zephrun::LanguageStringIdentifier;

constexpr std::array Members = std::to_array<platform::Enumeration::Member>({
    {"None", 0},
#define TEXT(name) {#name, static_cast<int64_t>(LanguageStringIdentifier::name)},
#define TEXT_AS(name, tableName) TEXT(name)
#include "shell/text/LanguageStringIdentifiers.inc"
#undef TEXT
#undef TEXT_AS
});

consteval bool AreDistinct() {
    std::array<int64_t, Members.size()> values;
    std::ranges::transform(Members, values.begin(), &platform::Enumeration::Member::Value);
    std::ranges::sort(values);
    return std::ranges::adjacent_find(values) == values.end();
}

static_assert(Members.size() == 1390, "a row of the list is missing");
static_assert(AreDistinct(), "two names have one hash");

} // namespace

template <>
const platform::Enumeration& platform::EnumerationOf<LanguageStringIdentifier>() {
    static const Enumeration enumeration(Members);
    return enumeration;
}
