#pragma once

#include <cstdint>

namespace Zephrun {

// The situations of a run that have their own camera. The values are also the bit indices of a transition's
// source states.
enum class CameraStates : int32_t {
    Off = 0,
    IntroCutscene = 1,
    Following = 2,
    TeamSwapping = 3,
    GrapplexFollowing = 4,
    Dashing = 5,
    FollowingOnHighRails = 6,
    SpringJumping = 7
};

// The argument of "CameraTransitionComplete".
enum class CameraTransitions : int32_t { None = 0, ToTeamSwap = 1, FromTeamSwap = 2 };

} // namespace Zephrun
