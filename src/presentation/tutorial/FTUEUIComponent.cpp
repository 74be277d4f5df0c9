#include "presentation/tutorial/FTUEUIComponent.h"

namespace Zephrun {

DESCRIBE(FTUEUIComponent, Component, UpdateActivation)

} // namespace Zephrun
