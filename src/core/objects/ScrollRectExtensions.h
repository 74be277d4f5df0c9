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
        view->SetPosition({0, 1});
    }
};

} // namespace Zephrun
