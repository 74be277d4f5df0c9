#include "screens/team/CharacterSelectEvents.h"

namespace Zephrun {

DESCRIBE(CharacterSelectEvents, Component, FireEvents, m_OnEnableLeft, m_OnEnableCentre, m_OnEnableRight)
DESCRIBE(CharacterEvolveEvents, Component, m_OnEvolve1, m_OnEvolve2, m_OnDisable)

void CharacterSelectEvents::OnLate() {
    if (!std::exchange(m_enabled, false)) return;
    using enum CharacterSelectPage::SelectMode;
    (m_selectedMode == CharacterLeft    ? m_OnEnableLeft
     : m_selectedMode == CharacterRight ? m_OnEnableRight
                                        : m_OnEnableCentre)
        .Raise();
}

void CharacterEvolveEvents::OnEnable() {
    int32_t point = 0;
    if (const CharacterSelectPage* page = CharacterSelectPage::Instance()) page->GetEvolvePoint(point);
    if (point == 1) m_OnEvolve1.Raise();
    if (point == 2) m_OnEvolve2.Raise();
}

} // namespace Zephrun
