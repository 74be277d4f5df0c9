/*
 * OnCreate publishes the instance through which the static calls reach the sources. OnStart
 * prepares these, and OnFrame gives back the finished ones.
 */
#include "content/rings/Audio.h"

namespace Zephrun {

DESCRIBE(Audio, Component, m_ringClip, m_orbClip)

void Audio::OnCreate() { s_audio = this; }

void Audio::OnStart() { m_sources.Initialise(Owner()); }

void Audio::RingCollected() {
    if (s_audio) s_audio->m_sources.Play(s_audio->m_ringClip);
}

void Audio::OrbCollected() {
    if (s_audio) s_audio->m_sources.Play(s_audio->m_orbClip);
}

void Audio::OnFrame() { m_sources.ReleaseFinished(); }

} // namespace Zephrun
