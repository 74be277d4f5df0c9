#pragma once

#include "core/Platform.h"
#include "platform/animation/StateBehaviour.h"

namespace platform {
class SoundClip;
}

namespace Zephrun {

// Plays sounds of the current boss when its animator enters or leaves a state.
class SMBPlayBossAudio : public StateBehaviour {
    REFLECTED
protected:
    void OnStateEnter() override { Play(m_playOnEnterAudioClip); }
    void OnStateExit() override { Play(m_playOnExitAudioClip); }

private:
    static void Play(const std::shared_ptr<SoundClip>& clip);

    std::shared_ptr<SoundClip> m_playOnEnterAudioClip;
    std::shared_ptr<SoundClip> m_playOnExitAudioClip;
};

} // namespace Zephrun
