#pragma once

#include <cstdint>

namespace Zephrun {

// Headers include these declarations and never the whole lists, so that a new page rebuilds only the sources
// that name pages. `{}` is None.
enum class MenuPageIdentifier : int32_t;
enum class DialogPageIdentifier : int32_t;
enum class OverlayPageIdentifier : int32_t;

// Identifies a page of any kind. Zero means no page.
struct PageId {
    int32_t Value = 0;

    constexpr PageId() = default;
    constexpr explicit PageId(int32_t value) : Value(value) {}
    constexpr PageId(MenuPageIdentifier page) : Value(static_cast<int32_t>(page)) {}
    constexpr PageId(DialogPageIdentifier page) : Value(static_cast<int32_t>(page)) {}
    constexpr PageId(OverlayPageIdentifier page) : Value(static_cast<int32_t>(page)) {}

    constexpr explicit operator bool() const { return Value != 0; }
    constexpr bool operator==(const PageId&) const = default;
};

} // namespace Zephrun
