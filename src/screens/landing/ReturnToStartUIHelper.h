#pragma once

#include "core/Platform.h"

namespace Zephrun {

// Lets a button return to the initial menu page.
class ReturnToStartUIHelper : public Component {
    REFLECTED
public:
    void ReturnToStart();
};

} // namespace Zephrun
