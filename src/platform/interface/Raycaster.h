#pragma once

#include "platform/interface/CanvasModifier.h"

namespace platform {

// Lets touches reach its canvas while it is enabled. A nested canvas without one inherits the setting.
class Raycaster : public CanvasModifier {
    REFLECTED
public:
    void ApplyTo(InheritedState& inherited) const override { inherited.TakesTouches = IsEnabled(); }
};

} // namespace platform
