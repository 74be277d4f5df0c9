#pragma once

#include "core/Platform.h"

#include <glm/vec2.hpp>

namespace platform {
class Text;
}

namespace Zephrun {

class ExtendedButton;

// A number picker on an ExtendedButton. While the player holds it, the number follows the finger up and down.
class ScrollList : public Component {
    REFLECTED
public:
    int32_t CurrentValue() const { return m_currentValue; }
    // Clamps the value to the limits.
    void SetCurrentValue(int32_t value);
    void SetDataLimits(int32_t minimum, int32_t maximum);
    // Whether the player has touched the picker since it was shown. Until then it shows "--".
    bool ValueSet() const { return m_valueSet; }
    bool IsClicked() const { return m_isClicked; }

protected:
    void OnEnable() override;
    void OnDisable() override;
    void OnFrame() override;

private:
    void OnPointerDown();
    void RefreshTexts();
    void ShowPart();

    float m_movementScale = 0.05f;      // numbers per pixel
    Ref<Object> m_inactive;             // shown while the picker is not held; its text is the chosen number
    Ref<Object> m_scroller;             // shown while it is held
    std::vector<Ref<Object>> m_buttons; // the visible rows, from the lowest number
    Ref<ExtendedButton> m_button;
    bool m_isClicked = false;
    Ref<Text> m_inactiveText;
    std::vector<Ref<Text>> m_activeText; // of the rows
    int32_t m_currentValue = 0;
    // When the player touched the picker.
    int32_t m_touchedValue = 0;
    std::optional<glm::vec2> m_touchedPosition;
    int32_t m_minValue = 1;
    int32_t m_maxValue = 10;
    bool m_valueSet = false;
};

} // namespace Zephrun
