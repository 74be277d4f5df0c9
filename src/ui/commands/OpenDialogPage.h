#pragma once

#include "core/Platform.h"
#include "ui/pages/PageIdentifiers.h"

namespace Zephrun {

// Opens a dialog: now, when all others have closed, or when the current one has.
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
