#pragma once

#include "publisher/session/MarovoMoveBehaviourSingleton.h"

namespace Zephrun {

// Will encipher the publisher's order files; until then there are none.
class MarovoSDKCryption : public MarovoMoveBehaviourSingleton<MarovoSDKCryption> {
    REFLECTED
};

} // namespace Zephrun
