#pragma once

#include "platform/interface/CanvasModifier.h"

namespace platform {

// Lets touches into its canvas while it is on. A canvas inside another one may do without.
class Raycaster : public CanvasModifier {
    REFLECTED
public:
    void ApplyTo(InheritedState& inherited) const override { inherited.TakesTouches = IsEnabled(); }
};

} // namespace platform
