#pragma once

#include "core/systems/MonoSingleton.h"
#include "presentation/sound/PooledAudioSources.h"

namespace Zephrun {

// Plays the sounds that all pages share, each on its own source so that they overlap. Its object also needs a
// vxPrefabPool with the pool "AudioSource".
class CommonAudio : public MonoSingleton<CommonAudio> {
    REFLECTED
public:
    static constexpr std::string_view Namespace = "Zephrun.Audio";

    enum class AudioType : int32_t { ButtonPositive = 0, ButtonNegative = 1 };

    // Does nothing while there is no instance.
    static void Play(AudioType audioType) {
        if (CommonAudio* audio = Instance()) audio->PlayClip(audioType);
    }
    // Plays nothing if the pool has no free source.
    void PlayClip(AudioType audioType);
    const std::shared_ptr<SoundClip>& GetClip(AudioType audioType) const;

protected:
    void OnStart() override;
    void OnFrame() override;

private:
    std::vector<std::shared_ptr<SoundClip>> m_audio; // indexed by AudioType

    PooledAudioSources m_sources;
};

} // namespace Zephrun
