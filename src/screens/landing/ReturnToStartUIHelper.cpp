#include "screens/landing/ReturnToStartUIHelper.h"

#include "ui/scene/GuiInitializer.h"

namespace Zephrun {

DESCRIBE(ReturnToStartUIHelper, Component, ReturnToStart)

void ReturnToStartUIHelper::ReturnToStart() { GuiInitializer::ResetToInitialMenuPage(); }

} // namespace Zephrun
