#pragma once

#include "platform/interface/CanvasModifier.h"

namespace platform {

// Fades its object and all descendants, and can disable their input.
class CanvasGroup : public CanvasModifier {
    REFLECTED
public:
    float alpha = 1;
    // Buttons and toggles work only while all enabled groups among their ancestors are interactable.
    bool interactable = true;

    static bool IsInteractable(const Object& object);

    void ApplyTo(InheritedState& inherited) const override;
};

} // namespace platform
