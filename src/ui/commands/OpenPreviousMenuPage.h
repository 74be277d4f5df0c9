#pragma once

#include "core/Platform.h"
#include "ui/pages/PageIdentifiers.h"

namespace Zephrun {

// The way back: to the page before; without one to the default page, and without that to the settings.
class OpenPreviousMenuPage : public Component {
    REFLECTED
public:
    void OpenPage();

    // One earlier default page is remembered.
    void PushDefaultPage(MenuPageIdentifier page);
    void PopDefaultPage();
    MenuPageIdentifier GetDefaultPage() const { return m_defaultPage; }

private:
    MenuPageIdentifier m_defaultPage{};
    MenuPageIdentifier m_prevDefaultPage{};
};

} // namespace Zephrun
