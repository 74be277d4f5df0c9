#pragma once

#include "shell/device/SupportedFeatures.h"

namespace Zephrun {

// Spares the device an object that it cannot afford.
class GameObjectDestroyer : public Component {
    REFLECTED
public:
    // Destroys the object when the feature is not supported. Until SupportedFeatures has started, none is.
    void Evaluate();

protected:
    void OnCreate() override;

private:
    SupportedFeatures::FeatureType m_requiredFeature = SupportedFeatures::FeatureType::HiResTextures;
};

} // namespace Zephrun
