#pragma once

#include <cstdint>

namespace Zephrun {

// Headers include this declaration and never the whole list, so that a new text identifier rebuilds only the
// sources that name identifiers. `{}` is None.
enum class LanguageStringIdentifier : int32_t;

} // namespace Zephrun
