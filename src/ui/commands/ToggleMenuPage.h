#pragma once

#include "core/Platform.h"
#include "ui/pages/PageIdentifiersFwd.h"

namespace Zephrun {

// Opens a menu page, or leaves it if it is already the current page.
class ToggleMenuPage : public Component {
    REFLECTED
public:
    void OpenPage();

private:
    MenuPageIdentifier m_pageToOpen{};
    bool m_replaceCurrent = false;
    MenuPageIdentifier m_defaultPreviousPage{}; // replaces the page if there is no previous one
};

} // namespace Zephrun
