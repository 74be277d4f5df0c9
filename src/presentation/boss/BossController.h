#pragma once

namespace Zephrun {

class SpeedDescriptor;

// The boss of a boss run.
// PENDING: BossController. Placeholder: there is no boss.
class BossController {
public:
    // Returns null if the boss leaves the run's speed ladder alone.
    SpeedDescriptor* GetSpeedDescriptor() const { return nullptr; }
};

} // namespace Zephrun
