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
    // Copies the template. The copy takes effect at the next run start or team swap. May be called before the
    // manager has started.
    static void LoadZoneLighting(const ZoneLighting& zoneLight);

    // Shows or hides the clouds of the active lighting.
    void SetCloudsActive(bool active);

protected:
    void OnStart() override;

private:
    void Event_StartRunning() { ChangeLighting(true); }
    void Event_TeamSwapCharacterSelected() { ChangeLighting(true); }
    void Event_EnterTunnel() { ChangeLighting(false); }

    void ChangeLighting(bool toZone);
    ZoneLighting* MakeLight(const ZoneLighting& light);

    Ref<ZoneLighting> m_tunnelLight; // the authored template, replaced by its copy in OnStart
    Ref<ZoneLighting> m_zoneLight;
    Ref<ZoneLighting> m_currentLight;
};

} // namespace Zephrun
