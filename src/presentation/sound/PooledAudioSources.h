#pragma once

#include "core/pooling/vxPrefabPool.h"
#include "platform/sound/AudioSource.h"

namespace Zephrun {

// Plays short clips at the volume of the sound effects. Each clip takes its own source from the pool
// "AudioSource", so clips can overlap.
class PooledAudioSources {
public:
    // Finds the pool on this object, and logs an error if it is missing.
    void Initialise(const Object& owner);
    // Does nothing without a clip or a pool.
    void Play(const std::shared_ptr<SoundClip>& clip);
    // Returns the finished sources to the pool. Call it every frame.
    void ReleaseFinished();

private:
    Ref<vxPrefabPool> m_sourcePool;
    vxPrefabPool::PoolIdentifier m_sourcePoolId;
    std::vector<Ref<AudioSource>> m_activeSources;
};

} // namespace Zephrun
