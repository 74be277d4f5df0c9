#pragma once

#include "platform/interface/CanvasModifier.h"

namespace platform {

// Hides the parts of its descendants that lie outside its object's rectangle, and keeps touches off them. A
// rotated rectangle clips to its bounds.
class ClipArea : public CanvasModifier {
    REFLECTED
public:
    void ApplyTo(InheritedState& inherited) const override;
};

} // namespace platform
