/*
 * Play takes an object from the pool, starts its source and lists it as active. ReleaseFinished
 * later removes it from the list and gives the object back, so without that call the pool would
 * run empty.
 */
#include "presentation/sound/PooledAudioSources.h"

#include "core/log/PQOutput.h"
#include "shell/settings/GlobalSettings.h"

namespace Zephrun {

void PooledAudioSources::Initialise(const Object& owner) {
    m_activeSources.reserve(10);
    m_sourcePool = owner.Get<vxPrefabPool>();
    if (m_sourcePool) m_sourcePoolId = m_sourcePool->GetPool("AudioSource");
    if (!m_sourcePoolId)
        PQOutput::LogError("\"" + owner.Name() + "\" has no pool \"AudioSource\", so it makes no sound");
}

void PooledAudioSources::Play(const std::shared_ptr<SoundClip>& clip) {
    // The object stays null without a clip, a pool or a spawned object, and then nothing plays.
    const Object* object = clip && m_sourcePoolId ? m_sourcePool->Spawn(m_sourcePoolId) : nullptr;
    AudioSource* source = object ? object->Get<AudioSource>() : nullptr;
    if (!source) return;
    m_activeSources.push_back(source);
    source->SetClip(clip);
    source->volume = GlobalSettings::CurrentSfxVolume();
    source->Play();
}

void PooledAudioSources::ReleaseFinished() {
    // A source that no longer exists is only dropped from the list, as there is no object left to
    // return.
    std::erase_if(m_activeSources, [this](const Ref<AudioSource>& source) {
        if (source && source->IsPlaying()) return false;
        if (source) m_sourcePool->Despawn(m_sourcePoolId, &source->Owner());
        return true;
    });
}

} // namespace Zephrun
