/*
 * Plays an intro: animators, the runner's intro state and a randomly picked camera shot run side
 * by side for a fixed time. Play starts them, and PlayRoutine waits, gives the camera back and
 * destroys the object. If the run ends first, Event_EndRunning destroys the object without the
 * camera change and without the CutsceneFinished event.
 */
#include "presentation/intro/Cutscene.h"

#include "core/events/PQEventDispatch.h"
#include "core/log/PQOutput.h"
#include "platform/objects/Random.h"
#include "platform/objects/Time.h"
#include "presentation/camera/CameraProxy.h"
#include "presentation/camera/CameraStateMachine.h"
#include "runner/character/Team.h"

namespace Zephrun {

DESCRIBE(Cutscene, Component, m_cameraProxies, m_cameraAnimators, m_vorbekAnimator, m_duration,
         m_initialShotDuration, Event_EndRunning)

void Cutscene::Play(bool shortVersion) {
    // The short version skips the first shot. With 8 s in all and a first shot of 2 s, the clips
    // start at 0.25 and 6 s remain.
    const float skipped = shortVersion ? m_initialShotDuration : 0;
    const float start = m_duration > 0 ? skipped / m_duration : 0;
    for (const Ref<Animator>& animator : m_cameraAnimators) {
        if (animator) animator->Play("Take 001", start);
    }
    if (m_vorbekAnimator) m_vorbekAnimator->Play("Vorbek_Intro", start);

    // An empty cutscene ends before the runner could enter its intro state, which it would then never leave.
    const float length = m_duration - skipped;
    Character* runner = Team::RunningCharacter();
    if (runner && length > 0) runner->MainTrackMovementController().TriggerIntro(shortVersion);
    StartRoutine(PlayRoutine(length));
}

Routine Cutscene::PlayRoutine(float length) {
    PQEventDispatch::RegisterInterest(EventNames::EndRunning, this);
    PickShot();
    AttachToRunner();
    // With a length of 0 the routine waits for no frame and goes straight on to the end.
    for (float elapsed = 0; elapsed < length;) {
        elapsed += Time::Delta();
        co_await NextFrame();
    }
    // The camera leaves the shot before the cutscene's object is destroyed, and listeners to the
    // event find it already following the runner.
    CameraStateMachine::FollowRunner();
    KillCutscene();
    PQEventDispatch::GenerateEvent(EventNames::CutsceneFinished);
}

void Cutscene::PickShot() {
    if (m_cameraProxies.empty())
        return PQOutput::LogError("The cutscene \"" + Owner().Name() + "\" has no camera proxy.");
    const int32_t shot = Random::Range(0, static_cast<int32_t>(m_cameraProxies.size()));
    CameraStateMachine::SetIntroCutsceneState(m_cameraProxies[shot].Get());
}

// The shots travel with the runner.
void Cutscene::AttachToRunner() {
    const Character* runner = Team::RunningCharacter();
    if (!runner) return;
    // Only z comes from the runner, so a runner beside the centre line does not shift the shots
    // sideways.
    Owner().SetPosition({0, 0, runner->CurrentPosition().z});
    Owner().SetParent(&runner->Owner());
}

void Cutscene::Event_EndRunning(PlayerStateWriter&, const std::string&) {
    // The object lives until the end of the frame, in which the routine could still finish.
    StopRoutines();
    KillCutscene();
}

void Cutscene::KillCutscene() {
    // The object still exists until the frame ends, so it is unregistered now and receives no
    // further event.
    PQEventDispatch::UnregisterInterest(EventNames::EndRunning, this);
    Object::Destroy(&Owner());
}

} // namespace Zephrun
