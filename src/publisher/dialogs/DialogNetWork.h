#pragma once

#include "core/Platform.h"

namespace Zephrun {

// The content of the dialog that stands while there is no network.
class DialogNetWork : public Component {
    REFLECTED
public:
    void QuitApp();
};

} // namespace Zephrun
