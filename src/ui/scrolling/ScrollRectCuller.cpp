#include "ui/scrolling/ScrollRectCuller.h"

#include "platform/interface/Canvas.h"
#include "platform/interface/Layout.h"
#include "platform/interface/Rectangle.h"
#include "platform/interface/ScrollView.h"
#include "ui/scrolling/ScrollRectRendererOptimiserHelper.h"

namespace Zephrun {

DESCRIBE(ScrollRectCuller, Component)
DESCRIBE(ScrollRectOptimiser, ScrollRectCuller)
DESCRIBE(ScrollRectCanvasOptimiser, ScrollRectCuller)
DESCRIBE(ScrollRectRendererOptimiser, ScrollRectCuller)

void ScrollRectCuller::OnStart() {
    m_scrollRect = Get<ScrollView>();
    m_clipRect = Get<Rectangle>();
    if (!m_scrollRect) return;
    m_target = m_scrollRect->content;
    m_scrollRect->onScroll.Add(this, &ScrollRectCuller::SetDirty);
    m_dirty = true;
}

void ScrollRectCuller::OnLate() {
    if (!m_target || !m_clipRect) return;
    const auto children = static_cast<int32_t>(m_target->Owner().Children().size());
    if (std::exchange(m_numChildren, children) != children) {
        // New rows have no place yet.
        if (auto* layout = m_target->Get<Layout>()) layout->LayOutNow();
        m_dirty = true;
    }
    if (std::exchange(m_dirty, false)) Cull();
    if (std::exchange(m_dirtySkipAFrame, false)) m_dirty = true;
}

void ScrollRectCuller::Cull() {
    const auto heights = [](const Rectangle& rectangle) {
        const auto corners = rectangle.WorldCorners();
        return std::pair(corners[0].y, corners[1].y);
    };
    const auto [viewBottom, viewTop] = heights(*m_clipRect);
    for (const auto& child : m_target->Owner().Children()) {
        const auto* row = child->Get<Rectangle>();
        if (!row) continue;
        const auto [bottom, top] = heights(*row);
        SetVisible(*child, top >= viewBottom && bottom <= viewTop);
    }
}

void ScrollRectOptimiser::SetVisible(Object& child, bool isVisible) {
    if (child.Children().empty()) return;
    Object& content = *child.Children().front();
    if (content.IsActive() != isVisible) content.SetActive(isVisible);
}

void ScrollRectCanvasOptimiser::SetVisible(Object& child, bool isVisible) {
    auto* canvas = child.Children().empty() ? nullptr : child.Children().front()->Get<Canvas>();
    if (canvas && canvas->IsEnabled() != isVisible) canvas->SetEnabled(isVisible);
}

void ScrollRectRendererOptimiser::SetVisible(Object& child, bool isVisible) {
    if (auto* helper = child.Get<ScrollRectRendererOptimiserHelper>()) helper->SetVisible(isVisible);
}

} // namespace Zephrun
