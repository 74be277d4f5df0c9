#pragma once

#include "core/Platform.h"

namespace Zephrun {

// Closes the top dialog, or all of them.
class CloseDialogPage : public Component {
    REFLECTED
public:
    void ClosePage();

private:
    bool m_closeAllDialogs = false;
};

} // namespace Zephrun
