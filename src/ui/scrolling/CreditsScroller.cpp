/*
 * Moves the credits by a small step each frame and compares their height with where the last step
 * left them, to notice when something else has moved them. Activation records the start heights
 * that Reset() goes back to.
 */
#include "ui/scrolling/CreditsScroller.h"

#include "platform/interface/ScrollView.h"
#include "platform/objects/Object.h"
#include "platform/objects/Time.h"

namespace Zephrun {

DESCRIBE(CreditsScroller, Component, OnScreenActivated, OnScreenDeactivated, Reset, Activated, m_scrollSpeed)

void CreditsScroller::OnScreenActivated() {
    // A repeated activation must not record a position in the middle of the roll as the start.
    if (std::exchange(m_bActivated, true)) return;
    m_view = Owner().Parent() ? Owner().Parent()->Get<ScrollView>() : nullptr;
    m_end = Owner().FindDescendant("End");
    if (!m_end) m_end = &Owner();
    m_originalPos = Owner().Position();
    m_rolledY = m_originalPos.y;
    m_originalEndY = m_endY = m_end->Position().y;
}

void CreditsScroller::OnScreenDeactivated() {
    if (std::exchange(m_bActivated, false)) Reset();
}

void CreditsScroller::Reset() {
    if (m_view)
        m_view->SetPosition({0, 1}); // the remembered position may belong to another size of the window
    else
        Owner().SetPosition(m_originalPos);
    // Read back, because the view may have placed the credits elsewhere than m_originalPos.
    m_rolledY = Owner().Position().y;
    m_endY = m_originalEndY;
}

void CreditsScroller::OnFrame() {
    constexpr float goneHeight = 8;
    if (!m_bActivated) return;
    if (IsPlayerScrolling()) {
        // Taking over the player's position lets the roll go on from there.
        m_rolledY = Owner().Position().y;
        m_endY = m_end->Position().y;
        return;
    }
    const float step = m_scrollSpeed * Time::Delta();
    m_endY += step;
    // At speed 1, an "End" that starts at -12 gets here after 20 seconds.
    if (m_endY >= goneHeight) return Reset();
    constexpr float tolerance = 0.5f; // in units; the view corrects a step past the end
    // With a range of 20, a view position of 0.05 leaves 1 unit and the roll goes on; 0.02 leaves
    // 0.4 and it rests.
    if (!m_view || m_view->Range().y * m_view->Position().y > tolerance)
        Owner().SetPosition(Owner().Position() + glm::vec3(0, step, 0));
    m_rolledY = Owner().Position().y;
}

bool CreditsScroller::IsPlayerScrolling() const {
    constexpr float tolerance = 0.01f; // in world units; the view itself moves the credits by less
    return m_view && (m_view->IsDragging() || std::abs(Owner().Position().y - m_rolledY) > tolerance);
}

} // namespace Zephrun
