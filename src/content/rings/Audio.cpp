#include "content/rings/Audio.h"

#include "core/log/PQOutput.h"
#include "shell/settings/GlobalSettings.h"

namespace Zephrun {

DESCRIBE(Audio, Component, m_ringClip, m_orbClip)

void Audio::OnCreate() {
    s_audio = this;
    m_activeSources.reserve(10);
    m_sourcePool = Get<vxPrefabPool>();
}

void Audio::OnStart() {
    if (m_sourcePool) m_sourcePoolId = m_sourcePool->GetPool("AudioSource");
    if (!m_sourcePoolId)
        PQOutput::LogError("\"" + Name() + "\" has no pool \"AudioSource\"; rings and orbs make no sound");
}

void Audio::RingCollected() {
    if (s_audio) s_audio->Play(s_audio->m_ringClip);
}

void Audio::OrbCollected() {
    if (s_audio) s_audio->Play(s_audio->m_orbClip);
}

void Audio::Play(const std::shared_ptr<SoundClip>& clip) {
    const Object* object = clip && m_sourcePoolId ? m_sourcePool->Spawn(m_sourcePoolId) : nullptr;
    AudioSource* source = object ? object->Get<AudioSource>() : nullptr;
    if (!source) return;
    m_activeSources.push_back(source);
    source->SetClip(clip);
    source->volume = GlobalSettings::CurrentSfxVolume();
    source->Play();
}

void Audio::OnFrame() {
    std::erase_if(m_activeSources, [this](const Ref<AudioSource>& source) {
        if (source && source->IsPlaying()) return false;
        if (source) m_sourcePool->Despawn(m_sourcePoolId, &source->Owner());
        return true;
    });
}

} // namespace Zephrun
