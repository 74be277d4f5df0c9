#pragma once

#include "core/Platform.h"

namespace Zephrun {

// Leads a control back to the first menu page.
class ReturnToStartUIHelper : public Component {
    REFLECTED
public:
    void ReturnToStart();
};

} // namespace Zephrun
