#pragma once

#include <cstdint>
#include <string_view>

namespace Zephrun {

class PlayerStateWriter;

// Will sell and grant the products of the catalogue. So far it is empty.
class Vendor {
public:
    // False for a product that does not exist.
    static bool RewardContent(std::string_view /*productId*/, PlayerStateWriter& /*writer*/,
                              std::string_view /*benefitSource*/) {
        return false;
    }
    // All the real money that the player has paid.
    static int32_t PayMoney() { return 0; }
};

} // namespace Zephrun
