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

    MenuPageIdentifier GetDefaultPage() const { return m_defaultPage; }
    void SetDefaultPage(MenuPageIdentifier page) { m_defaultPage = page; }

private:
    MenuPageIdentifier m_defaultPage{};
};

} // namespace Zephrun
