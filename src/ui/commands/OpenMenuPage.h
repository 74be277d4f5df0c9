#pragma once

#include "core/Platform.h"
#include "ui/pages/PageIdentifiersFwd.h"

namespace Zephrun {

// Opens a menu page.
class OpenMenuPage : public Component {
    REFLECTED
public:
    void OpenPage();

private:
    MenuPageIdentifier m_pageToOpen{};
    bool m_replaceCurrent = false;
};

} // namespace Zephrun
