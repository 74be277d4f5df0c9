#pragma once

#include "platform/interface/CanvasModifier.h"

namespace platform {

// Fades and locks everything on its object and below it.
class CanvasGroup : public CanvasModifier {
    REFLECTED
public:
    float alpha = 1;
    // Buttons and the like work only while all groups above them allow it.
    bool interactable = true;

    static bool IsInteractable(const Object& object);

    void ApplyTo(InheritedState& inherited) const override;
};

} // namespace platform
