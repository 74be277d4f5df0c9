#pragma once

#include "core/systems/MonoSingleton.h"

namespace Zephrun {

// Asks the player to rate the game, and knows its page in the app store.
class RateUs : public MonoSingleton<RateUs> {
    REFLECTED
public:
    const std::string& StoreURL() const { return m_storeURL_GooglePlay; }

    // Returns whether the dialog was opened. In this edition the game never asks by itself.
    bool TryShowRateUsDialog() const { return false; }

    // The player's answers.
    void UserRequest_Rate() const;
    void UserRequest_DontRate() const;
    void UserRequest_RateLater();

private:
    std::string m_storeURL_iTunes;
    std::string m_storeURL_GooglePlay;
    bool m_rateLater = false; // in this process
};

} // namespace Zephrun
