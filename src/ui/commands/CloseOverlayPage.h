#pragma once

#include "core/Platform.h"
#include "ui/pages/PageIdentifiersFwd.h"

namespace Zephrun {

// Closes an overlay.
class CloseOverlayPage : public Component {
    REFLECTED
public:
    void ClosePage();

private:
    OverlayPageIdentifier m_pageToClose{};
};

} // namespace Zephrun
