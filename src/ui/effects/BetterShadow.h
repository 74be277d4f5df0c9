#pragma once

#include "core/Platform.h"
#include "platform/interface/effects/ShadowEffect.h"

namespace Zephrun {

// The drop shadow for pages. It removes itself on device tiers without the detailed interface.
class BetterShadow : public ShadowEffect {
    REFLECTED
public:
    const Color& betterEffectColor() const { return effectColor(); }
    void SetBetterEffectColor(const Color& color) { SetEffectColor(color); }

protected:
    void OnCreate() override;
};

} // namespace Zephrun
