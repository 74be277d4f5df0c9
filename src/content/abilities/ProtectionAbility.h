#pragma once

#include <cstdint>

namespace Zephrun {

// An ability that protects a character against one kind of threat.
// PENDING: ProtectionAbility. Placeholder: only the kinds of threat exist.
class ProtectionAbility {
public:
    enum class ThreatType : int32_t {
        None = 0,
        Pincerlot = 1,
        Rollgrub = 2,
        Spike = 3,
        Mine = 4,
        Stingvane = 5
    };
};

} // namespace Zephrun
