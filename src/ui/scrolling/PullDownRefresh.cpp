/*
 * Raises m_onRefresh when a drag ends after the content was held at the full pull distance for
 * longer than m_refreshTime. OnFrame() measures the pull and runs the timer, while the drag
 * handlers mark when a drag begins and ends.
 */
#include "ui/scrolling/PullDownRefresh.h"

#include "platform/interface/Rectangle.h"
#include "platform/interface/ScrollView.h"
#include "platform/objects/Time.h"

namespace Zephrun {

DESCRIBE(PullDownRefresh, Component, OnDrag, OnEndDrag, StartedScrolledForRefresh, ProgressScrolledForRefresh,
         EnoughScrolledForRefresh, m_refreshTime, m_dragDistance, m_onRefresh, m_dragMargin)

void PullDownRefresh::OnStart() {
    m_scrollRect = Get<ScrollView>();
    if (m_scrollRect) m_target = m_scrollRect->content;
}

void PullDownRefresh::OnFrame() {
    if (!m_target) return;
    // Pulling down makes y negative: with a distance of 100, a y of -50 gives 0.5.
    ProgressScrolledForRefresh = m_target->AnchoredPosition().y / -m_dragDistance;
    StartedScrolledForRefresh = m_dragMargin < ProgressScrolledForRefresh && ProgressScrolledForRefresh < 1;
    if (!m_dragging) return;
    if (ProgressScrolledForRefresh < 1) {
        // Sliding back below the full distance before release cancels the refresh.
        EnoughScrolledForRefresh = false;
        m_timer = 0;
        return;
    }
    m_timer += Time::Delta();
    if (m_timer > m_refreshTime) EnoughScrolledForRefresh = true;
}

void PullDownRefresh::OnDrag(const PointerEvent&) {
    m_dragging = true;
    // Each drag event restarts the hold time, but leaves EnoughScrolledForRefresh as it is once
    // reached.
    m_timer = 0;
}

void PullDownRefresh::OnEndDrag(const PointerEvent&) {
    m_dragging = false;
    if (!EnoughScrolledForRefresh) return;
    m_onRefresh.Raise();
    StartedScrolledForRefresh = EnoughScrolledForRefresh = false;
    ProgressScrolledForRefresh = m_timer = 0;
}

} // namespace Zephrun
