#pragma once

#include "core/Platform.h"

namespace Zephrun {

// The command of a back button; see MenuSystem::LeaveCurrentPage.
class OpenPreviousMenuPage : public Component {
    REFLECTED
public:
    void OpenPage();
};

} // namespace Zephrun
