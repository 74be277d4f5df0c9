#include "platform/interface/Toggle.h"

#include "platform/interface/ToggleGroup.h"
#include "platform/objects/Object.h"

namespace platform {

DESCRIBE(Toggle, Pressable, isOn, SetIsOn, m_isOn, mark, group, onValueChanged, onClick)

void Toggle::SetIsOn(bool isOn) {
    if (isOn == m_isOn) return;
    m_isOn = isOn;
    if (mark) mark->SetActive(isOn);
    if (isOn && group) group->SwitchOthersOff(*this);
    onValueChanged.Raise(isOn);
}

void Toggle::OnPointerClick(const PointerEvent&) {
    const bool isLast = m_isOn && group && !group->canBeEmpty;
    if (!CanBePressed() || isLast) return;
    SetIsOn(!m_isOn);
    onClick.Raise();
}

void Toggle::OnCreate() {
    Pressable::OnCreate();
    if (!group && Owner().Parent()) group = Owner().Parent()->Get<ToggleGroup>();
    if (mark) mark->SetActive(m_isOn);
}

void Toggle::OnEnable() {
    Pressable::OnEnable();
    if (group) group->Add(*this);
}

void Toggle::OnDisable() {
    if (group) group->Remove(*this);
    Pressable::OnDisable();
}

} // namespace platform
