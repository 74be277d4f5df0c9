#include "ui/effects/BetterShadow.h"

#include "platform/objects/Object.h"
#include "shell/device/SupportedFeatures.h"

namespace Zephrun {

DESCRIBE(BetterShadow, ShadowEffect, betterEffectColor, SetBetterEffectColor)

// Scenes that run on their own have no device tier, and keep the shadow.
void BetterShadow::OnCreate() {
    using Feature = SupportedFeatures::FeatureType;
    if (!SupportedFeatures::Instance() || SupportedFeatures::IsFeatureSupported(Feature::DetailedUI)) return;
    SetEnabled(false); // it would otherwise be drawn until the end of the frame
    Object::Destroy(this);
}

} // namespace Zephrun
