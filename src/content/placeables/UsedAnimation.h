#pragma once

#include "platform/animation/Animator.h"

namespace Zephrun {

// Plays the animation of a track object that the runner has just used, if it has one.
inline void PlayUsedAnimation(const Object& object) {
    constexpr int32_t used = Animator::Hash("On_Used");
    if (Animator* animator = object.Get<Animator>()) animator->SetTrigger(used);
}

} // namespace Zephrun
