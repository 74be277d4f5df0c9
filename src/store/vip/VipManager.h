#pragma once

#include <cstdint>

namespace Zephrun {

class PlayerStateWriter;

// The player's timed membership and its benefits.
// PENDING: VipManager. Placeholder: the player never becomes a member.
class VipManager {
public:
    static bool IsVip() { return false; }
    // Starts or extends the membership.
    static void PurchaseVipMode(int32_t /*hours*/, PlayerStateWriter& /*writer*/) {}
};

} // namespace Zephrun
