/*
 * Turns a held touch into a whole number within limits. A press records the starting number, the
 * next touched frame records the starting position, and later frames derive the number from the
 * distance between the finger and that position. Working from the start rather than adding up
 * steps keeps rounding errors from piling up.
 */
#include "ui/widgets/ScrollList.h"

#include "platform/interface/Text.h"
#include "platform/objects/Object.h"
#include "platform/text/Format.h"
#include "runner/input/SimpleGestureMonitor.h"
#include "ui/widgets/ExtendedButton.h"

namespace Zephrun {

DESCRIBE(ScrollList, Component, CurrentValue, SetCurrentValue, ValueSet, IsClicked, SetDataLimits,
         m_movementScale, m_inactive, m_scroller, m_buttons)

void ScrollList::OnEnable() {
    const auto findText = [](const Ref<Object>& object) {
        Text* text = object ? object->GetInSubtree<Text>(Object::Include::Inactive) : nullptr;
        if (text) text->text = "--";
        return Ref<Text>(text);
    };
    // m_currentValue is not reset, so the number survives a closed page although the text goes
    // back to "--".
    m_valueSet = m_isClicked = false;
    m_inactiveText = findText(m_inactive);
    m_activeText.clear();
    std::ranges::transform(m_buttons, std::back_inserter(m_activeText), findText);
    m_button = Get<ExtendedButton>();
    if (m_button) m_button->m_pointerDown.Add(this, &ScrollList::OnPointerDown);
    ShowPart();
}

void ScrollList::OnDisable() {
    if (m_button) m_button->m_pointerDown.Remove(this, &ScrollList::OnPointerDown);
}

void ScrollList::OnPointerDown() {
    m_valueSet = m_isClicked = true;
    m_touchedValue = m_currentValue;
    m_touchedPosition.reset(); // the gesture monitor reads this touch later in the frame
    // Needed even if the number stays the same, because m_valueSet now lets it replace the "--".
    RefreshTexts();
}

void ScrollList::OnFrame() {
    if (SimpleGestureMonitor::NumRawTouches() == 0) m_isClicked = false;
    if (m_isClicked) {
        const glm::vec2 position = SimpleGestureMonitor::Instance().TouchPosition();
        if (!m_touchedPosition) m_touchedPosition = position;
        // From y = 500 to y = 400 the distance is 100, and at 0.05 the number drops by 5. The cast
        // cuts towards zero, so a movement worth less than one number changes nothing.
        const float distance = m_touchedPosition->y - position.y;
        SetCurrentValue(m_touchedValue - static_cast<int32_t>(distance * m_movementScale));
    }
    ShowPart();
}

void ScrollList::ShowPart() {
    if (m_inactive) m_inactive->SetActive(!m_isClicked);
    if (m_scroller) m_scroller->SetActive(m_isClicked);
}

void ScrollList::SetCurrentValue(int32_t value) {
    const int32_t clamped = std::max(std::min(value, m_maxValue), m_minValue);
    if (std::exchange(m_currentValue, clamped) != clamped) RefreshTexts();
}

void ScrollList::SetDataLimits(int32_t minimum, int32_t maximum) {
    m_minValue = minimum;
    m_maxValue = maximum;
    SetCurrentValue(m_currentValue);
    // New limits can blank or fill rows while the number stays the same, a case in which
    // SetCurrentValue does not refresh.
    RefreshTexts();
}

void ScrollList::RefreshTexts() {
    if (m_valueSet && m_inactiveText) m_inactiveText->text = ToText(m_currentValue);
    // Puts the current number on the middle row. With five rows, limits of 1 to 10 and the number
    // 1, counting starts at -1, so the rows read blank, blank, 1, 2, 3.
    int32_t number = m_currentValue - static_cast<int32_t>(m_activeText.size()) / 2;
    for (const Ref<Text>& row : m_activeText) {
        if (!row) continue;
        row->text = number >= m_minValue && number <= m_maxValue ? ToText(number) : std::string();
        ++number;
    }
}

} // namespace Zephrun
