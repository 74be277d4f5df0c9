#pragma once

#include "publisher/session/MarovoMoveBehaviourSingleton.h"

namespace Zephrun {

// The place where the publisher's layer would encipher the texts that it stores. In this edition they are
// stored as they are, and nothing uses the key.
class MarovoSDKCryption : public MarovoMoveBehaviourSingleton<MarovoSDKCryption> {
    REFLECTED
public:
    void Init() override;
    void InitData() override;

    std::string Encrypt(std::string text) const { return text; }
    std::string Decrypt(std::string text) const { return text; }
    std::vector<std::byte> Encrypt(std::vector<std::byte> bytes) const { return bytes; }
    std::vector<std::byte> Decrypt(std::vector<std::byte> bytes) const { return bytes; }
    // Belongs to this player and this app. Never log or store it.
    const std::string& Key() const { return m_key; }

private:
    bool InitOnces = true;
    std::string m_key;
};

} // namespace Zephrun
