#pragma once

#include "core/systems/MonoSingleton.h"

namespace Zephrun {

// The older interface of the device's plug-in. In this edition MarovoPlugin has taken its place, so its
// operations do nothing.
class PluginMarovoAndroid : public MonoSingleton<PluginMarovoAndroid> {
    REFLECTED
public:
    void GotoWebDialog(std::string_view /*address*/) const {}
    void ShowLogin() const {}
    // Returns whether a payment has started.
    bool OnZNIapBuy(int32_t /*price*/) const { return false; }
};

} // namespace Zephrun
