#pragma once

#include "presentation/sound/PooledAudioSources.h"

namespace Zephrun {

// Plays the sounds of collected rings and orbs, each on its own source so that they overlap. Its object also
// needs a vxPrefabPool with the pool "AudioSource".
class Audio : public Component {
    REFLECTED
public:
    static constexpr std::string_view Namespace = "Zephrun.Rings";

    // Both play nothing without an instance, a clip or a free source.
    static void RingCollected();
    static void OrbCollected();

protected:
    void OnCreate() override;
    void OnStart() override;
    void OnFrame() override;

private:
    static inline Ref<Audio> s_audio;

    std::shared_ptr<SoundClip> m_ringClip;
    std::shared_ptr<SoundClip> m_orbClip;

    PooledAudioSources m_sources;
};

} // namespace Zephrun
