#pragma once

#include "core/Platform.h"
#include "ui/pages/PageIdentifiers.h"

namespace Zephrun {

// Goes back to the previous menu page. If there is none, it opens the default page, or the settings page if
// no default is set.
class OpenPreviousMenuPage : public Component {
    REFLECTED
public:
    void OpenPage();

    // Only one earlier default page is remembered.
    void PushDefaultPage(MenuPageIdentifier page);
    void PopDefaultPage();
    MenuPageIdentifier GetDefaultPage() const { return m_defaultPage; }

private:
    MenuPageIdentifier m_defaultPage{};
    MenuPageIdentifier m_prevDefaultPage{};
};

} // namespace Zephrun
