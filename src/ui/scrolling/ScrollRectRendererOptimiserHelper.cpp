#include "ui/scrolling/ScrollRectRendererOptimiserHelper.h"

#include "platform/interface/Graphic.h"
#include "platform/objects/Object.h"

namespace Zephrun {

DESCRIBE(ScrollRectRendererOptimiserHelper, Component)

void ScrollRectRendererOptimiserHelper::OnCreate() {
    Component::OnCreate();
    GatherGraphics();
}

void ScrollRectRendererOptimiserHelper::GatherGraphics() {
    for (Graphic* graphic : Owner().GetAllInSubtree<Graphic>(Object::Include::Inactive))
        m_graphics.push_back(graphic);
}

void ScrollRectRendererOptimiserHelper::SetVisible(bool isVisible) {
    if (IsEnabled() == isVisible) return;
    if (m_graphics.empty()) GatherGraphics(); // an inactive row has not been created yet
    for (const Ref<Graphic>& graphic : m_graphics) {
        if (graphic) graphic->SetEnabled(isVisible);
    }
    SetEnabled(isVisible);
}

} // namespace Zephrun
