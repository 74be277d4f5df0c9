#include "platform/interface/Toggle.h"

#include "platform/interface/ToggleGroup.h"
#include "platform/objects/Object.h"

namespace platform {

DESCRIBE(Toggle, Pressable, isOn, SetIsOn, m_isOn, m_mark, m_group, onValueChanged)

void Toggle::SetIsOn(bool isOn) {
    if (isOn == m_isOn) return;
    m_isOn = isOn;
    if (m_mark) m_mark->SetActive(isOn);
    if (isOn && m_group) m_group->SwitchOthersOff(*this);
    onValueChanged.Raise(isOn);
}

void Toggle::OnPointerClick(const PointerEvent&) {
    const bool isLast = m_isOn && m_group && !m_group->canBeEmpty;
    if (CanBePressed() && !isLast) SetIsOn(!m_isOn);
}

void Toggle::OnCreate() {
    Pressable::OnCreate();
    if (m_mark) m_mark->SetActive(m_isOn);
}

void Toggle::OnEnable() {
    Pressable::OnEnable();
    if (m_group) m_group->Add(*this);
}

void Toggle::OnDisable() {
    if (m_group) m_group->Remove(*this);
    Pressable::OnDisable();
}

} // namespace platform
