#include "platform/interface/ToggleGroup.h"

#include "platform/interface/Toggle.h"

namespace platform {

DESCRIBE(ToggleGroup, Component, canBeEmpty, SwitchAllOff)

bool ToggleGroup::IsAnyOn() const {
    return std::ranges::any_of(m_toggles, [](const Ref<Toggle>& toggle) { return toggle && toggle->isOn(); });
}

void ToggleGroup::SwitchAllOff() {
    for (std::size_t i = 0; i < m_toggles.size(); ++i) {
        if (m_toggles[i]) m_toggles[i]->SetIsOn(false);
    }
}

void ToggleGroup::Remove(Toggle& toggle) { std::erase(m_toggles, Ref<Toggle>(&toggle)); }

void ToggleGroup::SwitchOthersOff(const Toggle& remaining) {
    for (std::size_t i = 0; i < m_toggles.size(); ++i) {
        if (m_toggles[i] && m_toggles[i] != &remaining) m_toggles[i]->SetIsOn(false);
    }
}

} // namespace platform
