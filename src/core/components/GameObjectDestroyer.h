#pragma once

#include "shell/device/SupportedFeatures.h"

namespace Zephrun {

// Destroys its object on devices that do not support a required feature.
class GameObjectDestroyer : public Component {
    REFLECTED
public:
    // Destroys the object if the feature is unsupported. Every feature is unsupported until
    // SupportedFeatures has started.
    void Evaluate();

protected:
    void OnCreate() override;

private:
    SupportedFeatures::FeatureType m_requiredFeature = SupportedFeatures::FeatureType::HiResTextures;
};

} // namespace Zephrun
