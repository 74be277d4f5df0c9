/*
 * Runs the boot screen. On creation it starts a routine that sets the text, plays the optional
 * animation and particles, and then watches EntryPoint until loading is complete. That routine
 * does not hide anything: the screen stays until HideCanvas is called from outside.
 */
#include "shell/boot/BootFlow.h"

#include "platform/animation/ClipPlayer.h"
#include "platform/particles/ParticleSystem.h"
#include "shell/boot/EntryPoint.h"

namespace Zephrun {

DESCRIBE(BootFlow, MonoSingleton<BootFlow>, m_canvas, m_objectsToDestroy, m_progressAnimatedObject,
         LoadingText, LoadingProgress, TimeWhenLoaded)

float BootFlow::LoadingProgress() const { return EntryPoint::LoadingProgress(); }

void BootFlow::OnCreate() {
    MonoSingleton::OnCreate();
    StartRoutine(ShowProgress());
}

void BootFlow::OnStart() { m_timeWhenLoaded = static_cast<float>(Time::Real()); }

Routine BootFlow::ShowProgress() {
    m_loadingText = "[Placeholder] Loading!";
    if (m_progressAnimatedObject) {
        if (ClipPlayer* player = m_progressAnimatedObject->Get<ClipPlayer>()) player->Play();
        if (auto* particles = m_progressAnimatedObject->GetInSubtree<ParticleSystem>()) particles->Play();
    }
    while (!EntryPoint::LoadingComplete()) co_await EndOfFrame();
    co_await NextFrame();
}

void BootFlow::HideCanvas() {
    BootFlow* boot = Instance();
    if (!boot) return;
    if (boot->m_canvas) boot->m_canvas->SetEnabled(false);
    for (const Ref<Object>& object : boot->m_objectsToDestroy) {
        if (!object) continue;
        // Deactivated first, so that the object's disappearance does not depend on when the
        // destruction takes effect.
        object->SetActive(false);
        Object::Destroy(object.Get());
    }
}

} // namespace Zephrun
