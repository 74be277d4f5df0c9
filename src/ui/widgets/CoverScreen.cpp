/*
 * Scales the object by the size of the canvas above it, which is looked up on enabling. Fit() runs
 * each frame but sets the scale only after that size has changed.
 */
#include "ui/widgets/CoverScreen.h"

#include "platform/interface/Canvas.h"
#include "platform/interface/Rectangle.h"
#include "platform/objects/Object.h"

namespace Zephrun {

DESCRIBE(CoverScreen, Component, m_covers)

void CoverScreen::OnEnable() {
    Component::OnEnable();
    const auto* canvas = Owner().GetInAncestors<Canvas>(Object::Include::Inactive);
    m_canvas = canvas ? canvas->Get<Rectangle>() : nullptr;
    Fit();
}

void CoverScreen::Fit() {
    if (!m_canvas || m_canvas->Size() == m_fittedTo) return;
    m_fittedTo = m_canvas->Size();
    const glm::vec2 missing = m_fittedTo / m_covers;
    // The larger ratio covers both axes, and 1 prevents shrinking: a 2400 x 1000 canvas with
    // m_covers of 2000 x 1200 gives 1.2.
    const float scale = std::max({missing.x, missing.y, 1.0f});
    Owner().SetLocalScale({scale, scale, 1});
}

} // namespace Zephrun
