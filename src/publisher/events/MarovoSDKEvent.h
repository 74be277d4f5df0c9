#pragma once

#include "publisher/session/MarovoMoveBehaviourSingleton.h"

namespace Zephrun {

// The publisher's event log. Will send the game's events with their shared data; until then they are
// dropped.
class MarovoSDKEvent : public MarovoMoveBehaviourSingleton<MarovoSDKEvent> {
    REFLECTED
};

} // namespace Zephrun
