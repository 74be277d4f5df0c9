#pragma once

#include "core/systems/MonoSingleton.h"

namespace Zephrun {

// Knows the game's page in the app store.
// PENDING: RateUs. The question for a rating and the player's answers are missing.
class RateUs : public MonoSingleton<RateUs> {
    REFLECTED
public:
    const std::string& StoreURL() const { return m_storeURL_GooglePlay; }

private:
    std::string m_storeURL_GooglePlay;
};

} // namespace Zephrun
