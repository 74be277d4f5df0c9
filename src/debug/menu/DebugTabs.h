#pragma once

#include "core/Platform.h"

namespace Zephrun {

// Opens the debug menu on the tab that the developer selected last. The page is created anew each time it
// opens, also when the developer goes back to it.
class DebugTabs : public Component {
    REFLECTED
protected:
    void OnStart() override;

private:
    void Remember();
};

} // namespace Zephrun
