#pragma once

#include "core/Platform.h"
#include "platform/animation/ClipPlayer.h"

namespace Zephrun {

class AnimationExtensions {
public:
    // Stops the clip if it plays: at once, or when it has faded out. The answer is the fade, if there is one.
    static RoutineHandle Stop(ClipPlayer* animation, std::string_view animationName, float fadeLength = 0);
    // Stops the clip when nothing is seen of it any more. One that takes its place is left alone.
    static Routine WaitUntilBlendIsFinished(Ref<ClipPlayer> animation, std::string animationName);
};

} // namespace Zephrun
