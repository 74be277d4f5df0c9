#pragma once

#include "publisher/session/MarovoMoveBehaviourSingleton.h"

namespace Zephrun {

// Encrypts the publisher's order files.
// PENDING: MarovoSDKCryption. Placeholder: it has no methods.
class MarovoSDKCryption : public MarovoMoveBehaviourSingleton<MarovoSDKCryption> {
    REFLECTED
};

} // namespace Zephrun
