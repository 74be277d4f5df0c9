#pragma once

#include "core/Platform.h"
#include "platform/interface/PointerEvent.h"
#include "platform/objects/EventList.h"

namespace platform {
class Rectangle;
class ScrollView;
} // namespace platform

namespace Zephrun {

// Lets the player refresh the list of the scroll view beside it: pull the list down past its top, hold it
// there and let go. The content's anchor and pivot must be at its top: rect="top 0 0 * 0 0.5 1".
class PullDownRefresh : public Component {
    REFLECTED
public:
    void OnDrag(const PointerEvent& event);
    void OnEndDrag(const PointerEvent& event);

    // Pulled, but not far enough.
    bool StartedScrolledForRefresh = false;
    float ProgressScrolledForRefresh = 0; // 1 is far enough
    // Letting go now refreshes the list.
    bool EnoughScrolledForRefresh = false;

protected:
    void OnStart() override;
    void OnFrame() override;

private:
    float m_refreshTime = 0.2f; // how long the pull must be held still, in seconds
    float m_dragDistance = 100; // in units
    EventList m_onRefresh = EventList::Of<>();
    float m_dragMargin = 0.2f; // the progress that counts as a pull
    Ref<ScrollView> m_scrollRect;
    Ref<Rectangle> m_target; // the content
    float m_timer = 0;
    bool m_dragging = false;
};

} // namespace Zephrun
