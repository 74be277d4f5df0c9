#include "ui/stacks/MenuSystemListener.h"

#include "ui/stacks/MenuSystem.h"

namespace Zephrun {

DESCRIBE(MenuSystemListener, Component, m_onMenuSystemOpened, m_onMenuSystemClosed)

void MenuSystemListener::OnEnable() {
    MenuSystem::Instance()->OnSystemOpened.Add(this, &MenuSystemListener::MenuSystemOpenedHandler);
    MenuSystem::Instance()->OnSystemClosed.Add(this, &MenuSystemListener::MenuSystemClosedHandler);
}

void MenuSystemListener::OnDisable() {
    MenuSystem::Instance()->OnSystemOpened.Remove(this, &MenuSystemListener::MenuSystemOpenedHandler);
    MenuSystem::Instance()->OnSystemClosed.Remove(this, &MenuSystemListener::MenuSystemClosedHandler);
}

} // namespace Zephrun
