#pragma once

#include <cstdint>
#include <string_view>

namespace Zephrun {

class PlayerStateWriter;

// Opens prize boxes and grants their contents.
// PENDING: PrizeBoxManager. Placeholder: every box is empty.
class PrizeBoxManager {
public:
    static void AwardPrizeBox(std::string_view /*productId*/, PlayerStateWriter& /*writer*/,
                              int32_t /*quantity*/, bool /*showPopup*/) {}
};

} // namespace Zephrun
