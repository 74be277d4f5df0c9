/*
 * Switches the direct children when the selected name changes; a new name that matches no child
 * deactivates them all.
 */
#include "ui/widgets/ChildSelector.h"

#include "platform/objects/Object.h"

namespace Zephrun {

DESCRIBE(ChildSelector, Component, selected, SetSelected)

void ChildSelector::SetSelected(const std::string& name) {
    if (name == m_selected) return;
    m_selected = name;
    for (const auto& child : Owner().Children()) child->SetActive(child->Name() == name);
}

} // namespace Zephrun
