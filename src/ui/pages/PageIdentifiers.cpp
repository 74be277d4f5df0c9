/*
 * Builds one table per kind of page that pairs page names with their hashes, and hands it to the
 * enumeration code through MembersOf. Pages.inc is expanded into each table, after the rows that
 * only data needs. A check at compile time rejects two pages with the same hash.
 */
#include "ui/pages/PageIdentifiers.h"

#include "platform/reflection/Enumeration.h"

#include <algorithm>
#include <array>

namespace Zephrun {
namespace {

using PageRow = platform::Enumeration::Member;

// Hashes the name just as the enumerators do, so a row and its enumerator have the same value.
constexpr PageRow Page(std::string_view name) { return {name, PQCRC32::GenerateInt(name)}; }

// A page that only data names has no enumerator, so its row stands here and not in Pages.inc.
constexpr std::array MenuPages = std::to_array<PageRow>({
    {"None", 0},
    Page("debug_abilities"),
    Page("debug_popups"),
#define MENU_PAGE(name) Page(#name),
#include "ui/pages/Pages.inc"
});
constexpr std::array DialogPages = std::to_array<PageRow>({
    {"None", 0},
    Page("event_teaser"),
#define DIALOG_PAGE(name) Page(#name),
#include "ui/pages/Pages.inc"
});
constexpr std::array OverlayPages = std::to_array<PageRow>({
    {"None", 0},
#define OVERLAY_PAGE(name) Page(#name),
#include "ui/pages/Pages.inc"
});

// Pages of all kinds share one registry, so their hashes must differ across kinds.
consteval bool AreDistinct() {
    // Three None rows would collide, so only the one from MenuPages is kept: the size drops by 2,
    // and the other copies start at the second row.
    std::array<int64_t, MenuPages.size() + DialogPages.size() + OverlayPages.size() - 2> values{};
    auto end = std::ranges::transform(MenuPages, values.begin(), &PageRow::Value).out;
    end = std::ranges::transform(DialogPages.begin() + 1, DialogPages.end(), end, &PageRow::Value).out;
    std::ranges::transform(OverlayPages.begin() + 1, OverlayPages.end(), end, &PageRow::Value);
    std::ranges::sort(values);
    // Sorting makes equal values neighbours. A page that hashed to 0 would meet None here and fail
    // as well.
    return std::ranges::adjacent_find(values) == values.end();
}
static_assert(AreDistinct(), "two pages have the same hash");

} // namespace
} // namespace Zephrun

namespace platform {

const Enumeration& MembersOf(EnumTag<Zephrun::MenuPageIdentifier>) {
    static const Enumeration enumeration(Zephrun::MenuPages);
    return enumeration;
}
const Enumeration& MembersOf(EnumTag<Zephrun::DialogPageIdentifier>) {
    static const Enumeration enumeration(Zephrun::DialogPages);
    return enumeration;
}
const Enumeration& MembersOf(EnumTag<Zephrun::OverlayPageIdentifier>) {
    static const Enumeration enumeration(Zephrun::OverlayPages);
    return enumeration;
}

} // namespace platform
