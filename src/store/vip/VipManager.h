#pragma once

#include <cstdint>

namespace Zephrun {

class PlayerStateWriter;

// The player's timed membership and its benefits.
// PENDING: VipManager. Placeholder: the player never becomes a member.
class VipManager {
public:
    static bool IsVip() { return false; }
    // The free revives that the membership gives in each run.
    static int32_t CurrentVipFreeRevives() { return 0; }
    // Starts or extends the membership.
    static void PurchaseVipMode(int32_t /*hours*/, PlayerStateWriter& /*writer*/) {}
};

} // namespace Zephrun
