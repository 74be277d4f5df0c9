#pragma once

#include "core/Platform.h"

namespace Zephrun {

// The commands of the tutorial's buttons. The landing page leaves a companion slot that has this component to
// the tutorial.
// PENDING: FTUEHelper, FTUEManager. Placeholder: no page has it, and its commands are missing.
class FTUEHelper : public Component {
    REFLECTED
};

} // namespace Zephrun
