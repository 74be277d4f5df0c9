#pragma once

#include <cstdint>

namespace Zephrun {

// Why the player receives a product.
enum class ProvideContentSource : int32_t { Purchase = 0, Restored = 1, Reward = 2, Refunded = 3 };

} // namespace Zephrun
