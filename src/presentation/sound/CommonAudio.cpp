/*
 * Turns an AudioType into a clip and hands it to the pooled sources, which are set up on start and
 * swept for finished sounds in every frame.
 */
#include "presentation/sound/CommonAudio.h"

DESCRIBE_ENUM(Zephrun::CommonAudio::AudioType, ButtonPositive, ButtonNegative)

namespace Zephrun {

DESCRIBE(CommonAudio, MonoSingleton<CommonAudio>, m_audio)

void CommonAudio::OnStart() { m_sources.Initialise(Owner()); }

const std::shared_ptr<SoundClip>& CommonAudio::GetClip(AudioType audioType) const {
    // Throws if the list has no entry for the type: ButtonNegative is 1, so it needs two entries.
    return m_audio.at(static_cast<std::size_t>(audioType));
}

void CommonAudio::PlayClip(AudioType audioType) { m_sources.Play(GetClip(audioType)); }

void CommonAudio::OnFrame() { m_sources.ReleaseFinished(); }

} // namespace Zephrun
