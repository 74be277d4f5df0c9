#pragma once

#include "core/Platform.h"
#include "ui/pages/PageIdentifiersFwd.h"

namespace Zephrun {

// The command of a back button. Without a previous page, its default page replaces the current one, or the
// settings open if it has none.
class OpenPreviousMenuPage : public Component {
    REFLECTED
public:
    void OpenPage();
    // The same by the first back command in the loaded scenes, if there is one.
    static void OpenPreviousPage();

    void PushDefaultPage(MenuPageIdentifier page) { m_prevDefaultPage = std::exchange(m_defaultPage, page); }
    // Only one earlier default page is remembered.
    void PopDefaultPage() { m_defaultPage = std::exchange(m_prevDefaultPage, {}); }
    MenuPageIdentifier GetDefaultPage() const { return m_defaultPage; }

private:
    MenuPageIdentifier m_defaultPage{};
    MenuPageIdentifier m_prevDefaultPage{};
};

} // namespace Zephrun
