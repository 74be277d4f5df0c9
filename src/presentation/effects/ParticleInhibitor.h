#pragma once

#include "shell/device/SupportedFeatures.h"

namespace Zephrun {

// Removes the particle system of its object on devices that lack a feature.
class ParticleInhibitor : public Component {
    REFLECTED
protected:
    void OnCreate() override;

private:
    SupportedFeatures::FeatureType m_feature = SupportedFeatures::FeatureType::HighEndParticles;
};

} // namespace Zephrun
