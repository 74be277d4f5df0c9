#pragma once

#include "core/Platform.h"

namespace platform {
class Rectangle;
class ScrollView;
} // namespace platform

namespace Zephrun {

// The base class of the components beside a scroll view that switch off the children of its content outside
// the view, so that a long list costs no more than the rows that are visible. It compares only the heights.
class ScrollRectCuller : public Component {
    REFLECTED
public:
    // Call this after filling the list.
    void SetDirty() { m_dirty = true; }
    // Takes effect one frame later than SetDirty().
    void SetDirtySkipAFrame() { m_dirtySkipAFrame = true; }

protected:
    void OnStart() override;
    void OnEnable() override { m_dirty = true; }
    void OnLate() override;

    // Changes nothing if the child is already in this state.
    virtual void SetVisible(Object& child, bool isVisible) = 0;

private:
    void Cull();

    Ref<ScrollView> m_scrollRect;
    Ref<Rectangle> m_clipRect;
    Ref<Rectangle> m_target; // the content
    int32_t m_numChildren = -1;
    bool m_dirty = false;
    bool m_dirtySkipAFrame = false;
};

// Switches the first child of each row. The row itself keeps its place in the layout.
class ScrollRectOptimiser : public ScrollRectCuller {
    REFLECTED
protected:
    void SetVisible(Object& child, bool isVisible) override;
};

// Switches the canvas on the first child of each row. This is faster than deactivating the objects, but their
// components keep running.
class ScrollRectCanvasOptimiser : public ScrollRectCuller {
    REFLECTED
protected:
    void SetVisible(Object& child, bool isVisible) override;
};

// Switches the graphics of each row that has a ScrollRectRendererOptimiserHelper.
class ScrollRectRendererOptimiser : public ScrollRectCuller {
    REFLECTED
protected:
    void SetVisible(Object& child, bool isVisible) override;
};

} // namespace Zephrun
