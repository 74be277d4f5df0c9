#pragma once

#include "platform/interface/CanvasModifier.h"

namespace platform {

// Fades its object and all descendants, and can disable their input.
class CanvasGroup : public CanvasModifier {
    REFLECTED
public:
    float alpha = 1;
    bool interactable = true;

    void ApplyTo(InheritedState& inherited) const override;
    bool AllowsInput() const override { return interactable; }
};

} // namespace platform
