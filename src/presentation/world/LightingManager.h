#pragma once

#include "core/Platform.h"

namespace Zephrun {

class ZoneLighting;

// Lights the world like the zone, and tunnels in their own way.
class LightingManager : public Component {
    REFLECTED
public:
    // None before its start.
    static LightingManager* Instance();
    // A copy of the template serves from the next run or tunnel exit on. May be called before the manager has
    // started.
    static void LoadZoneLighting(const ZoneLighting& zoneLight);

    // Of the light that is on.
    void SetCloudsActive(bool active);

protected:
    void OnStart() override;

private:
    void Event_StartRunning() { ChangeLighting(true); }
    void Event_TeamSwapCharacterSelected() { ChangeLighting(true); }
    void Event_EnterTunnel() { ChangeLighting(false); }

    void ChangeLighting(bool toZone);
    ZoneLighting* MakeLight(const ZoneLighting& light);

    Ref<ZoneLighting> m_tunnelLight; // authored; from the start on its copy
    Ref<ZoneLighting> m_zoneLight;
    Ref<ZoneLighting> m_currentLight;
};

} // namespace Zephrun
