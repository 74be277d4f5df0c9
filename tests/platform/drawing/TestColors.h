/*
 * Pure colours for tests to draw with and compare pixels against.
 */
#pragma once

#include "platform/drawing/Color.h"

namespace platform {

inline constexpr Color Red{1, 0, 0};
inline constexpr Color Green{0, 1, 0};
inline constexpr Color Blue{0, 0, 1};

} // namespace platform
