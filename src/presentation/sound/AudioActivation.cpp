#include "presentation/sound/AudioActivation.h"

#include "core/events/PQEventDispatch.h"
#include "core/log/PQOutput.h"
#include "core/paths/ResourceUtils.h"
#include "platform/sound/AudioSource.h"
#include "publisher/dialogs/ZNAudioMessage.h"
#include "shell/flow/PauseSystem.h"
#include "shell/settings/GlobalSettings.h"

DESCRIBE_ENUM(Zephrun::AudioActivation::ClipChoice, UseAudioSource, Random, Cycle)

namespace Zephrun {
namespace {

std::string_view NameWithoutFolders(const SoundClip& clip) {
    return ResourceUtils::GetResourceLeafName(clip.Name());
}

} // namespace

DESCRIBE(AudioActivation, Component, m_triggerObject, m_stopOnDisable, m_reactToPause, m_randomisePitch,
         m_semitoneOffsetRange, m_clipChoice, m_clipsToChooseFrom, PlayingAudio, Event_EndRunning)

void AudioActivation::OnCreate() {
    m_audioSource = Get<AudioSource>();
    if (!m_audioSource) PQOutput::LogError("\"" + Name() + "\" has an AudioActivation; add an AudioSource");
    Subscribe();
}

void AudioActivation::Subscribe() {
    if (!std::exchange(m_isSubscribed, true)) PQEventDispatch::RegisterInterest(EventNames::EndRunning, this);
}

// The source stops with its object, so a pooled object must be able to start its sound again.
void AudioActivation::OnDisable() {
    if (Owner().IsActiveInHierarchy()) return;
    m_audioPlaying.reset();
    m_audioPaused = false;
}

void AudioActivation::OnDestroy() { PQEventDispatch::UnregisterInterest(EventNames::EndRunning, this); }

void AudioActivation::Event_EndRunning(PlayerStateWriter&, const std::string&) {
    if (!m_audioPaused) return;
    StopSound();
    // A loop lasts as long as its trigger. Any other sound must not start again for the same activation.
    if (m_audioSource->loop) m_audioPlaying = false;
}

void AudioActivation::OnFrame() {
    if (!m_audioSource) return;
    FollowPause();
    if (!m_triggerObject) return;
    // Set in every frame, because the player can switch the sound on while a loop is playing.
    m_audioSource->volume = GlobalSettings::CurrentSfxVolume();

    const bool isTriggered = m_triggerObject->IsActiveInHierarchy();
    if (isTriggered == m_audioPlaying.value_or(m_audioSource->IsPlaying())) return;
    if (isTriggered) return StartSound();
    m_audioPlaying = false;
    if (m_audioSource->loop || m_stopOnDisable) StopSound();
}

void AudioActivation::FollowPause() {
    if (m_reactToPause && PauseSystem::IsGamePaused()) {
        if (!m_audioSource->IsPlaying()) return;
        m_audioSource->Pause();
        m_audioPaused = true;
    } else if (std::exchange(m_audioPaused, false)) {
        m_audioSource->Play();
    }
}

void AudioActivation::StartSound() {
    if (m_randomisePitch)
        m_audioSource->pitch = std::pow(BaseSemitoneValue, m_semitoneOffsetRange.NextValue());
    ChooseClip();
    m_audioSource->Play();
    Owner().Send("PlayingAudio");
    m_audioPlaying = true;
    if (const SoundClip* clip = m_audioSource->clip().get())
        ZNAudioMessage::ShowMessage(NameWithoutFolders(*clip), static_cast<float>(clip->Length()));
}

// The end of a pause must not start a sound again that was stopped during it.
void AudioActivation::StopSound() {
    m_audioSource->Stop();
    m_audioPaused = false;
}

void AudioActivation::ChooseClip() {
    const auto count = static_cast<int32_t>(m_clipsToChooseFrom.size());
    if (m_clipChoice == ClipChoice::UseAudioSource || count == 0) return;
    m_clipIndex = m_clipChoice == ClipChoice::Random ? Random::Range(0, count) : (m_clipIndex + 1) % count;
    if (const auto& clip = m_clipsToChooseFrom[m_clipIndex]) m_audioSource->SetClip(clip);
}

} // namespace Zephrun
