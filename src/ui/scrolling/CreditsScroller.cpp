#include "ui/scrolling/CreditsScroller.h"

#include "platform/objects/Object.h"
#include "platform/objects/Time.h"

namespace Zephrun {

DESCRIBE(CreditsScroller, Component, OnScreenActivated, OnScreenDeactivated, Reset, Activated, m_scrollSpeed)

void CreditsScroller::OnScreenActivated() {
    if (std::exchange(m_bActivated, true)) return;
    const Object* end = Owner().FindDescendant("End");
    m_originalPos = Owner().Position();
    m_originalEndY = m_endY = (end ? *end : Owner()).Position().y;
}

void CreditsScroller::OnScreenDeactivated() {
    if (std::exchange(m_bActivated, false)) Reset();
}

void CreditsScroller::Reset() {
    Owner().SetPosition(m_originalPos);
    m_endY = m_originalEndY;
}

void CreditsScroller::OnFrame() {
    constexpr float goneHeight = 8;
    if (!m_bActivated) return;
    const float step = m_scrollSpeed * Time::Delta();
    Owner().SetPosition(Owner().Position() + glm::vec3(0, step, 0));
    m_endY += step;
    if (m_endY >= goneHeight) Reset();
}

} // namespace Zephrun
