#pragma once

#include <cstdint>

namespace Zephrun {

// The answer to the challenge that a login starts with. It only shows that both sides speak the same version;
// it is no proof of identity.
class LoginHandshake {
public:
    static constexpr int32_t MaxRandom = 9999;

    // `random` is a number from 0 to MaxRandom, drawn for this login.
    static int64_t ComputeAnswer(int64_t challenge, int32_t random);
    static bool IsValid(int64_t challenge, int64_t answer);
};

} // namespace Zephrun
