#pragma once

#include "core/text/PQCRC32.h"
#include "ui/pages/PageIdentifiersFwd.h"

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

} // namespace Zephrun
