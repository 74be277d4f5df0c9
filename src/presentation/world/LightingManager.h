#pragma once

namespace Zephrun {

class ZoneLighting;

// Will light the world like the zone, and tunnels in their own way.
class LightingManager {
public:
    // A copy of the template serves from the next run or tunnel exit on. May be called before the manager has
    // started.
    static void LoadZoneLighting(const ZoneLighting& /*zoneLight*/) {}
};

} // namespace Zephrun
