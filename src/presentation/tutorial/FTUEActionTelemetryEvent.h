#pragma once

#include "core/Platform.h"

namespace Zephrun {

// A step of the tutorial that is reported as a telemetry event.
// PENDING: FTUEActionTelemetryEvent. Placeholder: it has no identifier and sends nothing.
class FTUEActionTelemetryEvent : public Component {
    REFLECTED
public:
    void TriggerFTUEActionTelemetryEvent() {}
};

} // namespace Zephrun
