#pragma once

#include "core/Platform.h"
#include "ui/pages/PageIdentifiersFwd.h"

namespace Zephrun {

// Opens an overlay.
class OpenOverlayPage : public Component {
    REFLECTED
public:
    void OpenPage();

private:
    OverlayPageIdentifier m_pageToOpen{};
};

} // namespace Zephrun
