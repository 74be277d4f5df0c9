#pragma once

#include "publisher/session/MarovoMoveBehaviourSingleton.h"

namespace Zephrun {

// The place where the publisher's layer would encipher the texts that it stores. In this edition they are
// stored as they are.
class MarovoSDKCryption : public MarovoMoveBehaviourSingleton<MarovoSDKCryption> {
    REFLECTED
public:
    std::string Encrypt(std::string text) const { return text; }
    std::string Decrypt(std::string text) const { return text; }
};

} // namespace Zephrun
