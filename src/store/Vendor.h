#pragma once

#include <cstdint>
#include <string_view>

namespace Zephrun {

class PlayerStateWriter;

// Sells and grants the products of the catalogue.
// PENDING: Vendor. Placeholder: it has no catalogue and grants nothing.
class Vendor {
public:
    // Returns false when the product does not exist.
    static bool RewardContent(std::string_view /*productId*/, PlayerStateWriter& /*writer*/,
                              std::string_view /*benefitSource*/) {
        return false;
    }
    // The total of real money that the player has paid, in fen.
    static int32_t PayMoney() { return 0; }
};

} // namespace Zephrun
