#include "ui/scrolling/UIScrollRectFocus.h"

#include "platform/interface/Rectangle.h"
#include "platform/interface/ScrollView.h"
#include "platform/objects/Object.h"
#include "platform/objects/Time.h"

DESCRIBE_ENUM(Zephrun::UIScrollRectFocus::Mode, CentreSelected, ContainSelected)

namespace Zephrun {

DESCRIBE(UIScrollRectFocus, Component, m_lerpSpeed, m_vertical, m_mode)

void UIScrollRectFocus::Initialise() {
    if (std::exchange(m_initialised, true)) return;
    m_scrollRect = Get<ScrollView>();
    m_rectTransform = Get<Rectangle>();
}

void UIScrollRectFocus::SetSelectedItem(Object* item, bool instant) {
    Initialise();
    m_selectedRectTransform = item ? item->Get<Rectangle>() : nullptr;
    m_isScrolledAway = false;
    if (!m_scrollRect) return;
    m_prevNormalizedPosition = m_scrollRect->Position();
    if (!instant) return;
    m_instant = 2;
    Scroll(true);
}

void UIScrollRectFocus::OnFrame() {
    Scroll(m_instant > 0);
    if (m_instant > 0) --m_instant;
}

void UIScrollRectFocus::Scroll(bool isInstant) {
    constexpr float playersScroll = 0.001f;
    if (!m_selectedRectTransform || !m_scrollRect || !m_scrollRect->content) return;
    glm::vec2 position = m_scrollRect->Position();
    // The position is relative, so it also changes with the size of the content or of the view.
    if (std::exchange(m_prevRange, m_scrollRect->Range()) != m_scrollRect->Range())
        m_prevNormalizedPosition = position;
    if (!isInstant && glm::distance(position, m_prevNormalizedPosition) > playersScroll) {
        m_selectedRectTransform = nullptr;
        m_isScrolledAway = true;
        return;
    }
    const int axis = m_vertical ? 1 : 0;
    const float range = m_scrollRect->Range()[axis];
    if (range <= 0) return; // everything is visible
    const float current = range * position[axis];
    const float goal = FindGoal(current, m_rectTransform->Size()[axis]);
    if (goal == current) return;

    constexpr float tolerance = 0.25f; // in units
    const bool jumps = isInstant || std::abs(goal - current) < tolerance;
    const float share = jumps ? 1 : std::min(m_lerpSpeed * Time::Delta(), 1.0f);
    position[axis] = (current + (goal - current) * share) / range;
    m_scrollRect->SetPosition(position);
    m_prevNormalizedPosition = m_scrollRect->Position();
}

float UIScrollRectFocus::FindGoal(float current, float view) const {
    const int axis = m_vertical ? 1 : 0;
    const Rectangle& item = *m_selectedRectTransform;
    const Rectangle& content = *m_scrollRect->content;
    const float half = item.Size()[axis] / 2;
    const float center = item.Owner().LocalPosition()[axis] + item.LocalArea().Min[axis] + half -
                         content.LocalArea().Min[axis];
    if (m_mode == Mode::CentreSelected)
        return std::clamp(center - view / 2, 0.0f, content.Size()[axis] - view);
    if (center > current + view - half) return center + half - view;
    if (center < current + half) return center - half;
    return current;
}

} // namespace Zephrun
