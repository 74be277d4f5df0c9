#include "presentation/sound/CommonAudio.h"

#include "core/log/PQOutput.h"
#include "platform/sound/AudioSource.h"
#include "shell/settings/GlobalSettings.h"

DESCRIBE_ENUM(Zephrun::CommonAudio::AudioType, ButtonPositive, ButtonNegative)

namespace Zephrun {

DESCRIBE(CommonAudio, MonoSingleton<CommonAudio>, m_audio)

void CommonAudio::OnStart() {
    m_sourcePool = Get<vxPrefabPool>();
    if (m_sourcePool) m_sourcePoolId = m_sourcePool->GetPool("AudioSource");
    if (!m_sourcePoolId)
        PQOutput::LogError("\"" + Name() + "\" has no pool \"AudioSource\"; buttons make no sound");
    m_activeSources.reserve(10);
}

const std::shared_ptr<SoundClip>& CommonAudio::GetClip(AudioType audioType) const {
    return m_audio.at(static_cast<std::size_t>(audioType));
}

void CommonAudio::PlayClip(AudioType audioType) {
    const Object* object = m_sourcePoolId ? m_sourcePool->Spawn(m_sourcePoolId) : nullptr;
    AudioSource* source = object ? object->Get<AudioSource>() : nullptr;
    if (!source) return;
    m_activeSources.push_back(source);
    source->SetClip(GetClip(audioType));
    source->volume = GlobalSettings::CurrentSfxVolume();
    source->Play();
}

void CommonAudio::OnFrame() {
    std::erase_if(m_activeSources, [this](const Ref<AudioSource>& source) {
        if (source && source->IsPlaying()) return false;
        if (source) m_sourcePool->Despawn(m_sourcePoolId, &source->Owner());
        return true;
    });
}

} // namespace Zephrun
