#include "platform/interface/ToggleGroup.h"

#include "platform/interface/Toggle.h"

namespace platform {

DESCRIBE(ToggleGroup, Component, canBeEmpty, SwitchAllOff)

const Toggle* ToggleGroup::Selected() const {
    const auto selected =
        std::ranges::find_if(m_toggles, [](const Ref<Toggle>& toggle) { return toggle && toggle->isOn(); });
    return selected == m_toggles.end() ? nullptr : selected->Get();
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
