/*
 * Flips the object's active state, judged by its state in the hierarchy.
 */
#include "ui/widgets/ToggleSceneObject.h"

#include "platform/objects/Object.h"

namespace Zephrun {

DESCRIBE(ToggleSceneObject, Component, Toggle)

void ToggleSceneObject::Toggle() { Owner().SetActive(!Owner().IsActiveInHierarchy()); }

} // namespace Zephrun
