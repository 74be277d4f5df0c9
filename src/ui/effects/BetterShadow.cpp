#include "ui/effects/BetterShadow.h"

#include "platform/objects/Object.h"
#include "shell/device/SupportedFeatures.h"

namespace Zephrun {

DESCRIBE(BetterShadow, ShadowEffect, betterEffectColor, SetBetterEffectColor)

// The device tier never changes, so one check is enough.
void BetterShadow::OnCreate() {
    if (SupportedFeatures::IsFeatureSupported(SupportedFeatures::FeatureType::DetailedUI)) return;
    SetEnabled(false); // it would otherwise be drawn until the end of the frame
    Object::Destroy(this);
}

} // namespace Zephrun
