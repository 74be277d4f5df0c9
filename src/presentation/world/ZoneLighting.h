#pragma once

#include "core/flags/BitFlags32.h"
#include "platform/drawing/Colour.h"
#include "shell/device/SupportedDevices.h"

namespace Zephrun {

// The light of a zone or of its tunnels, with the weather that goes with the camera and the clouds that hang
// around a runner high above the ground.
class ZoneLighting : public Component {
    REFLECTED
public:
    struct LightingData {
        REFLECTED_RECORD
        BitFlags32 m_supportedDevices = BitFlags32::AllSelectedNonFlags<SupportedDevices::Type>();
        Colour m_ambientLightColor;
        Colour m_fogLightColor; // also what a camera sees where nothing stands
        float m_transitionLerpTime = 1;
        float m_fogStartDistance = 60;
        float m_fogFadeDistance = 140;
    };

    // Fades from the present light to this one, and puts its weather and clouds in place of the others.
    void Activate();
    void SetCloudsActive(bool active);

protected:
    void OnFrame() override;

private:
    void Event_StartRunning();

    // The first that serves this device, or none.
    const LightingData* FindMostSuitableLighting() const;
    Routine TransitionLighting(LightingData data);

    Ref<Object> m_environmentalEffect;
    Ref<Object> m_clouds;
    std::vector<LightingData> m_lightingData;
    bool m_areCloudsPlaced = false;
};

} // namespace Zephrun
