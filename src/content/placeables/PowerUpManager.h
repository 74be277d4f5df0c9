#pragma once

namespace Zephrun {

// Decides at random which power-ups spawn, and counts the premium rings.
// PENDING: PowerUpManager. Placeholder: it decides and counts nothing.
class PowerUpManager {
public:
    static void KRRDespawned() {}
};

} // namespace Zephrun
