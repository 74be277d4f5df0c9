/*
 * Forwards two calls without parameters to the shared GuiBackgroundManager, and does nothing while
 * that has no instance.
 */
#include "ui/scene/UIBackgroundHelper.h"

#include "ui/scene/GuiBackgroundManager.h"

namespace Zephrun {

DESCRIBE(UIBackgroundHelper, Component, SetDefaultBackground, SetDarkBackground)

void UIBackgroundHelper::SetDefaultBackground() {
    if (auto* manager = GuiBackgroundManager::Instance()) manager->SetUIBackgroundToDefault();
}
void UIBackgroundHelper::SetDarkBackground() {
    if (auto* manager = GuiBackgroundManager::Instance()) manager->SetUIBackgroundToDark();
}

} // namespace Zephrun
