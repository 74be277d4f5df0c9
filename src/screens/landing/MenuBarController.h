#pragma once

#include "ui/pages/MenuPage.h"

namespace Zephrun {

// Shows the menu bar that the current menu page asks for with `m_menuBar`. The pages do not open or close it
// themselves.
class MenuBarController : public Component {
    REFLECTED
protected:
    void OnStart() override;
    void OnDestroy() override;

private:
    void Event_MenuSystemPageOpening(MenuPage& page);
    void Event_MenuSystemClosed();
};

} // namespace Zephrun
