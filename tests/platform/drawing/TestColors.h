#pragma once

#include "platform/drawing/Colour.h"

namespace platform {

inline constexpr Colour Red{1, 0, 0};
inline constexpr Colour Green{0, 1, 0};
inline constexpr Colour Blue{0, 0, 1};

} // namespace platform
