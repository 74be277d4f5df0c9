#pragma once

#include "content/placeables/ContactEffectSource.h"
#include "platform/animation/Animator.h"

namespace Zephrun {

// Plays the animation and the effects of a track object that the runner has just used, if it has any.
inline void PlayUsedAnimation(Object& object) {
    constexpr int32_t used = Animator::Hash("On_Used");
    if (Animator* animator = object.Get<Animator>()) animator->SetTrigger(used);
    ContactEffectSource::PlayAll(object);
}

} // namespace Zephrun
