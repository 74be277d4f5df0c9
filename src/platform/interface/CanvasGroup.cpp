#include "platform/interface/CanvasGroup.h"

#include "platform/objects/Object.h"

namespace platform {

DESCRIBE(CanvasGroup, CanvasModifier, alpha, interactable)

bool CanvasGroup::IsInteractable(const Object& object) {
    for (const Object* ancestor = &object; ancestor; ancestor = ancestor->Parent()) {
        const auto* group = ancestor->Get<CanvasGroup>();
        if (group && group->IsEnabled() && !group->interactable) return false;
    }
    return true;
}

void CanvasGroup::ApplyTo(InheritedState& inherited) const {
    if (IsEnabled()) inherited.Tint.A *= std::clamp(alpha, 0.0f, 1.0f);
}

} // namespace platform
