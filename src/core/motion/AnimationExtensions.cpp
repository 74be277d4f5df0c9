/*
 * Ends a named clip, at once or through a fade, in which case a coroutine checks the weight each
 * frame and stops the player afterwards.
 */
#include "core/motion/AnimationExtensions.h"

#include "core/routines/PQCoroutine.h"

namespace Zephrun {

RoutineHandle AnimationExtensions::Stop(ClipPlayer* animation, std::string_view animationName,
                                        float fadeLength) {
    if (!animation || !animation->IsPlaying() || animation->CurrentClip() != animationName) return {};
    if (fadeLength <= 0 || animation->Weight() <= 0) {
        animation->Stop();
        return {};
    }
    animation->FadeOut(fadeLength);
    return PQCoroutine::Instance().StartRoutine(WaitUntilBlendIsFinished(animation));
}

Routine AnimationExtensions::WaitUntilBlendIsFinished(Ref<ClipPlayer> animation) {
    while (animation && animation->Weight() > 0) co_await NextFrame();
    // A null reference ends the loop too, so it is tested again here.
    if (animation) animation->Stop();
}

} // namespace Zephrun
