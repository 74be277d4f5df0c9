#include "presentation/tutorial/FTUEActionTelemetryEvent.h"

namespace Zephrun {

DESCRIBE(FTUEActionTelemetryEvent, Component)

} // namespace Zephrun
