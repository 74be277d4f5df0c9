/*
 * Multiplies the group's clamped alpha into the inherited tint, so nested groups fade together:
 * 0.5 inside 0.5 draws at 0.25.
 */
#include "platform/interface/CanvasGroup.h"

namespace platform {

DESCRIBE(CanvasGroup, CanvasModifier, alpha, interactable)

void CanvasGroup::ApplyTo(InheritedState& inherited) const {
    if (IsEnabled()) inherited.Tint.A *= std::clamp(alpha, 0.0f, 1.0f);
}

} // namespace platform
