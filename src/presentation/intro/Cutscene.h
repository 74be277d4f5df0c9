#pragma once

#include "core/Platform.h"
#include "platform/animation/Animator.h"
#include "shell/EventNames.h"

namespace Zephrun {

class CameraProxy;

// Plays the opening shot of one run, raises "CutsceneFinished" and destroys its object.
class Cutscene : public Component {
    REFLECTED
public:
    // The short version skips the initial shot.
    void Play(bool shortVersion);
    // Ends the cutscene without raising "CutsceneFinished".
    void KillCutscene();

    const std::vector<Ref<CameraProxy>>& CameraProxies() const { return m_cameraProxies; }
    float Duration() const { return m_duration; }

private:
    void Event_EndRunning(PlayerStateWriter& writer, const std::string& reason);

    Routine PlayRoutine(float length);
    void PickShot();
    void AttachToRunner();

    std::vector<Ref<CameraProxy>> m_cameraProxies; // one of them is picked at random
    std::vector<Ref<Animator>> m_cameraAnimators;
    Ref<Animator> m_vorbekAnimator;
    float m_duration = 3; // must equal the length of the clips
    float m_initialShotDuration = 2;
};

} // namespace Zephrun
