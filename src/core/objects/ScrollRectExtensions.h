#pragma once

#include "core/Platform.h"
#include "platform/interface/ScrollView.h"

namespace Zephrun {

class ScrollRectExtensions {
public:
    // Stops the view and returns it to its start: the left end and the top. Does nothing for null.
    static void ResetScroll(ScrollView* view) {
        if (!view) return;
        view->Stop();
        const glm::vec2 position = view->Position();
        view->SetPosition({view->horizontal ? 0 : position.x, view->vertical ? 1 : position.y});
    }
};

} // namespace Zephrun
