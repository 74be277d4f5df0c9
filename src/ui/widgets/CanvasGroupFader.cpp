/*
 * Runs a fade as a routine: start event, delay, interpolation by elapsed time, end event. The flag
 * `fading` blocks a second fade and tells OnDisable() whether to end one early.
 */
#include "ui/widgets/CanvasGroupFader.h"

#include "platform/interface/CanvasGroup.h"
#include "platform/objects/Time.h"

#include <cmath>

namespace Zephrun {

DESCRIBE(CanvasGroupFader, Component, Trigger_Fade, target, delay, fadeSpeed, targetValue, triggerOnEnable,
         OnFadeStart, OnFadeComplete)

void CanvasGroupFader::OnEnable() {
    if (triggerOnEnable) Trigger_Fade();
}

void CanvasGroupFader::OnDisable() {
    if (!fading) return;
    // The flag is still set here, so a handler that calls Trigger_Fade() starts nothing.
    OnFadeComplete.Raise();
    StopRoutines();
    fading = false;
}

void CanvasGroupFader::Trigger_Fade() {
    if (!fading) StartRoutine(Fade());
}

Routine CanvasGroupFader::Fade() {
    OnFadeStart.Raise();
    fading = true;
    if (delay > 0) co_await Seconds(delay);
    // Read after the delay, so that the fade begins at the alpha of that moment.
    const float start = target ? target->alpha : targetValue;
    float elapsed = 0;
    while (elapsed < fadeSpeed) {
        SetAlpha(std::lerp(start, targetValue, elapsed / fadeSpeed));
        elapsed += Time::Delta();
        co_await NextFrame();
    }
    SetAlpha(targetValue);
    // Cleared before the event, so a handler can start the next fade.
    fading = false;
    OnFadeComplete.Raise();
}

void CanvasGroupFader::SetAlpha(float alpha) {
    if (target) target->alpha = alpha;
}

} // namespace Zephrun
