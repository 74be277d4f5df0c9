#pragma once

#include "core/Platform.h"
#include "ui/pages/PageIdentifiersFwd.h"

namespace Zephrun {

// Opens a dialog immediately, after all other dialogs have closed, or after the current one has closed.
class OpenDialogPage : public Component {
    REFLECTED
public:
    enum class OpeningBehaviour : int32_t { Immediate = 0, Enqueue = 1, EnqueueAfterCurrent = 2 };

    void OpenPage();

private:
    DialogPageIdentifier m_pageToOpen{};
    OpeningBehaviour m_openingBehaviour{};
};

} // namespace Zephrun
