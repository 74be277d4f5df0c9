#pragma once

#include "core/Platform.h"

namespace Zephrun {

// The component of the dialog that is shown while there is no network connection.
class DialogNetWork : public Component {
    REFLECTED
public:
    void QuitApp();
};

} // namespace Zephrun
