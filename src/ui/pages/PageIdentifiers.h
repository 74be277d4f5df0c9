#pragma once

#include <cstdint>

#include "core/text/PQCRC32.h"

namespace Zephrun {

// The pages of the interface, by kind. A page's value is the hash of its name, and
// CorvaneEnumExtensions::GetString returns the name.
enum class MenuPageIdentifier : int32_t {
    None = 0,
#define MENU_PAGE(name) name = PQCRC32::GenerateInt(#name),
#include "ui/pages/Pages.inc"
};

enum class DialogPageIdentifier : int32_t {
    None = 0,
#define DIALOG_PAGE(name) name = PQCRC32::GenerateInt(#name),
#include "ui/pages/Pages.inc"
};

enum class OverlayPageIdentifier : int32_t {
    None = 0,
#define OVERLAY_PAGE(name) name = PQCRC32::GenerateInt(#name),
#include "ui/pages/Pages.inc"
};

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
