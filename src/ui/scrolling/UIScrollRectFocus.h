#pragma once

#include "core/Platform.h"

#include <glm/vec2.hpp>

namespace platform {
class Rectangle;
class ScrollView;
} // namespace platform

namespace Zephrun {

// Scrolls the view beside it so that an item of its content is centered or fully visible. It forgets the item
// as soon as the player scrolls.
class UIScrollRectFocus : public Component {
    REFLECTED
public:
    enum class Mode : int32_t { CentreSelected = 0, ContainSelected = 1 };

    // The item is a child of the content. Null ends the scrolling.
    void SetSelectedItem(Object* item, bool instant);
    void Initialise();
    // Whether the player has scrolled since the last call of SetSelectedItem.
    bool IsScrolledAway() const { return m_isScrolledAway; }

protected:
    void OnStart() override { Initialise(); }
    void OnFrame() override;

private:
    void Scroll(bool isInstant);
    // Returns how far the view must be scrolled, from the left or the bottom end.
    float FindGoal(float current, float view) const;

    float m_lerpSpeed = 5; // speed per second, relative to the remaining distance
    bool m_vertical = false;
    Mode m_mode = Mode::ContainSelected;
    Ref<ScrollView> m_scrollRect;
    Ref<Rectangle> m_rectTransform;
    Ref<Rectangle> m_selectedRectTransform;
    glm::vec2 m_prevNormalizedPosition{0};
    glm::vec2 m_prevRange{0};
    int32_t m_instant = 0; // frames in which it jumps, because the content may still be laid out
    bool m_isScrolledAway = false;
    bool m_initialised = false;
};

} // namespace Zephrun
