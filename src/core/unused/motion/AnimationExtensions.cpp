#include "core/unused/motion/AnimationExtensions.h"

#include "core/routines/PQCoroutine.h"

namespace Zephrun {

namespace {

bool IsPlayingClip(const ClipPlayer* animation, std::string_view animationName) {
    return animation && animation->IsPlaying() && animation->clip == animationName;
}

} // namespace

RoutineHandle AnimationExtensions::Stop(ClipPlayer* animation, std::string_view animationName,
                                        float fadeLength) {
    if (!IsPlayingClip(animation, animationName)) return {};
    if (fadeLength <= 0 || animation->Weight() <= 0) {
        animation->Stop();
        return {};
    }
    animation->FadeOut(fadeLength);
    return PQCoroutine::Instance().StartRoutine(
        WaitUntilBlendIsFinished(animation, std::string(animationName)));
}

Routine AnimationExtensions::WaitUntilBlendIsFinished(Ref<ClipPlayer> animation, std::string animationName) {
    while (IsPlayingClip(animation.Get(), animationName) && animation->Weight() > 0) co_await NextFrame();
    if (IsPlayingClip(animation.Get(), animationName)) animation->Stop();
}

} // namespace Zephrun
