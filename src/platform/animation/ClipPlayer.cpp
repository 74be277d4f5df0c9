#include "platform/animation/ClipPlayer.h"

#include <algorithm>

namespace platform {

DESCRIBE(ClipPlayer, ClipHolder, clip, playAutomatically, (Play), (Play, const std::string&), Stop, Rewind,
         IsPlaying)

void ClipPlayer::OnEnable() {
    ClipHolder::OnEnable();
    if (!playAutomatically) return;
    Rewind();
    Play();
}

void ClipPlayer::Play() {
    const std::shared_ptr<BoundClip> bound = Bind(clip);
    if (!bound) return;
    bound->Weight = 1;
    m_fadeRate = 0;
    Begin(bound);
}

void ClipPlayer::Play(const std::string& name) {
    if (!Bind(name)) return;
    clip = name;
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

float ClipPlayer::TimeOf(std::string_view name) {
    const std::shared_ptr<BoundClip> found = Bind(name);
    return found ? found->Time : 0;
}

void ClipPlayer::SetTime(std::string_view name, float seconds) {
    if (const std::shared_ptr<BoundClip> found = Bind(name)) found->Time = seconds;
}

void ClipPlayer::SetSpeed(std::string_view name, float speed) {
    if (const std::shared_ptr<BoundClip> found = Bind(name)) found->Speed = std::max(speed, 0.0f);
}

void ClipPlayer::Animate(float delta) {
    if (!m_playing) return;
    const std::shared_ptr<BoundClip> bound = m_playing;
    const Interval interval = Advance(delta);
    bound->Weight = std::max(bound->Weight - m_fadeRate * delta, 0.0f);
    m_members.Apply(*bound, bound->Weight);
    if (interval.HasEnded) Stop(); // before the calls, which may start another clip
    FireCalls(bound, interval);
}

} // namespace platform
