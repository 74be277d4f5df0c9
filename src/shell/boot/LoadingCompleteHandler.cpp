/*
 * Registers the component's event method by name and adds no behaviour.
 */
#include "shell/boot/LoadingCompleteHandler.h"

namespace Zephrun {

DESCRIBE(LoadingCompleteHandler, Component, EnteredSplashScreen)

} // namespace Zephrun
