#pragma once

#include "core/Platform.h"

namespace Zephrun {

class ZoneLighting;

// Switches between the lighting of the current zone and that of tunnels.
class LightingManager : public Component {
    REFLECTED
public:
    // Null until the component has started.
    static LightingManager* Instance();
    // Copies the template. The copy takes effect at the next run start or team swap.
    void LoadZoneLighting(const ZoneLighting& zoneLight);

    // Shows or hides the clouds of the active lighting.
    void SetCloudsActive(bool active);
    // Starts the fade to the zone's lighting, or else to the tunnel's.
    void ChangeLighting(bool toZone);

    // Both destroy the lighting set. The light and fog stay as they are.
    void UnloadZoneLighting();
    void UnloadTunnelLighting();

protected:
    void OnStart() override;

private:
    void Event_StartRunning() { ChangeLighting(true); }
    // The zone's light returns here, so its fade is over before the runner leaves the tunnel.
    void Event_TeamSwapCharacterSelected() { ChangeLighting(true); }
    void Event_EnterTunnel() { ChangeLighting(false); }

    void InstantiateTunnelLighting();
    ZoneLighting* MakeLight(const ZoneLighting& light);

    Ref<ZoneLighting> m_tunnelLight; // the authored template, replaced by its copy in OnStart
    Ref<ZoneLighting> m_zoneLight;
    Ref<ZoneLighting> m_currentLight;
};

} // namespace Zephrun
