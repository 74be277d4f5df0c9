#pragma once

#include "platform/objects/Engine.h"

namespace Zephrun {

// Decides which kinds of adverts the player may see. A player who has paid sees only rewarded ones.
class KavumAdSettings {
public:
    // Whether the server knows the player as one who has paid.
    static bool HasUserPaid() { return platform::Engine::State<State>().m_hasUserPaid; }
    static void SetHasUserPaid(bool hasPaid) { platform::Engine::State<State>().m_hasUserPaid = hasPaid; }
    // Also true after a payment in this session or with this profile, which the server may not know yet.
    static bool IsPayingUser();

    // The formats are "RewardedVideo" and "Banner".
    static bool InternalIsAdFormatEnabled(std::string_view adFormatTypeName);
    // The types are "Standard" and "CrossPromotion".
    static bool IsInterstitialEnabled(std::string_view interstitialTypeName);

private:
    struct State {
        bool m_hasUserPaid = false;
    };
};

} // namespace Zephrun
