#pragma once

#include "core/Platform.h"
#include "platform/animation/ClipPlayer.h"

namespace Zephrun {

// Stops animation clips, optionally with a fade-out.
class AnimationExtensions {
public:
    // Stops the clip if it is playing, either immediately or after a fade-out. Returns the handle of the
    // fade's coroutine, or an empty handle if there is no fade.
    static RoutineHandle Stop(ClipPlayer* animation, std::string_view animationName, float fadeLength = 0);
    // Stops the clip once its weight reaches 0. Does nothing if another clip has replaced it.
    static Routine WaitUntilBlendIsFinished(Ref<ClipPlayer> animation, std::string animationName);
};

} // namespace Zephrun
