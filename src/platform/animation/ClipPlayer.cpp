#include "platform/animation/ClipPlayer.h"

#include <algorithm>

namespace platform {

DESCRIBE(ClipPlayer, ClipHolder, m_clip, m_playAutomatically, (Play), (Play, const std::string&), Stop,
         Rewind, IsPlaying)

void ClipPlayer::OnEnable() {
    ClipHolder::OnEnable();
    if (!m_playAutomatically) return;
    Rewind();
    Play();
}

void ClipPlayer::Play() {
    const std::shared_ptr<BoundClip> clip = Bind(m_clip);
    if (!clip) return;
    clip->Weight = 1;
    m_fadeRate = 0;
    Begin(clip);
}

void ClipPlayer::Play(const std::string& name) {
    if (!Bind(name)) return;
    m_clip = name;
    Rewind();
    Play();
}

void ClipPlayer::Stop() {
    if (m_playing) m_playing->Time = 0;
    Begin(nullptr);
}

void ClipPlayer::FadeOut(float seconds) {
    if (seconds > 0)
        m_fadeRate = Weight() / seconds;
    else if (m_playing)
        m_playing->Weight = 0;
}

float ClipPlayer::TimeOf(std::string_view clip) {
    const std::shared_ptr<BoundClip> found = Bind(clip);
    return found ? found->Time : 0;
}

void ClipPlayer::SetTime(std::string_view clip, float seconds) {
    if (const std::shared_ptr<BoundClip> found = Bind(clip)) found->Time = seconds;
}

void ClipPlayer::SetSpeed(std::string_view clip, float speed) {
    if (const std::shared_ptr<BoundClip> found = Bind(clip)) found->Speed = std::max(speed, 0.0f);
}

void ClipPlayer::Animate(float delta) {
    if (!m_playing) return;
    const std::shared_ptr<BoundClip> clip = m_playing;
    const Interval interval = Advance(delta);
    clip->Weight = std::max(clip->Weight - m_fadeRate * delta, 0.0f);
    m_members.Apply(*clip, clip->Weight);
    if (interval.HasEnded) Stop(); // before the calls, which may start another clip
    FireCalls(clip, interval);
}

} // namespace platform
