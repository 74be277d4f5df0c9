#pragma once

#include "core/flags/BitFlags32.h"
#include "platform/drawing/Color.h"
#include "shell/device/SupportedDevices.h"

namespace Zephrun {

// The ambient light and fog of a zone or of tunnels. It can add a weather effect that follows the camera, and
// clouds that surround the runner high above the ground.
class ZoneLighting : public Component {
    REFLECTED
public:
    struct LightingData {
        REFLECTED_RECORD
        BitFlags32 m_supportedDevices = BitFlags32::AllSelectedNonFlags<SupportedDevices::Type>();
        Color m_ambientLightColor;
        Color m_fogLightColor; // also the camera's background colour
        Color m_skyTint;       // multiplies the colours of the sky, its clouds and its mountains
        float m_transitionLerpTime = 1;
        float m_fogStartDistance = 60;
        float m_fogFadeDistance = 140;
    };

    // Fades from the current lighting to this one, and replaces the current weather effect and clouds.
    void Activate();
    void SetCloudsActive(bool active);
    // Returns the first entry that supports this device, or null.
    const LightingData* FindMostSuitableLighting() const;

protected:
    void OnFrame() override;

private:
    void Event_StartRunning();

    Routine TransitionLighting(LightingData data);
    void CreateEffect();
    void CreateClouds();

    Ref<Object> m_environmentalEffect; // a template
    Ref<Object> m_clouds;              // a template
    std::vector<LightingData> m_lightingData;
    Ref<Object> m_environmentalEffectObject;
    bool m_areCloudsPlaced = false;
};

} // namespace Zephrun
