#pragma once

namespace Zephrun {

// Decides which kinds of adverts the player sees.
// PENDING: KavumAdSettings. Placeholder: it only has the flag.
class KavumAdSettings {
public:
    // Whether the server has marked the player as paying.
    // PENDING: KavumAdSettings, ServerDispatch. Always false.
    static bool HasUserPaid() { return false; }
};

} // namespace Zephrun
