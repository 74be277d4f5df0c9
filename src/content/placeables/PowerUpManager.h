#pragma once

namespace Zephrun {

// Will decide by chance which power-ups come, and count the premium rings.
class PowerUpManager {
public:
    static void KRRDespawned() {}
};

} // namespace Zephrun
