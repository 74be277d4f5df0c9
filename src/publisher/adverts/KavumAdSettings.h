#pragma once

#include "platform/objects/Engine.h"

namespace Zephrun {

// Decides which kinds of adverts the player sees.
// PENDING: KavumAdSettings. Placeholder: it only has the flag.
class KavumAdSettings {
public:
    // Whether the player has paid, and so sees no adverts. Set by the server.
    static bool HasUserPaid() { return platform::Engine::State<State>().m_hasUserPaid; }
    static void SetHasUserPaid(bool hasPaid) { platform::Engine::State<State>().m_hasUserPaid = hasPaid; }

private:
    struct State {
        bool m_hasUserPaid = false;
    };
};

} // namespace Zephrun
