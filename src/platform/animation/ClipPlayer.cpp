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
    if (std::shared_ptr<BoundClip> clip = Bind(m_clip)) Begin(std::move(clip));
}

void ClipPlayer::Play(const std::string& name) {
    const std::shared_ptr<BoundClip> clip = Bind(name);
    if (!clip) return;
    m_clip = name;
    clip->Time = 0;
    Begin(clip);
}

void ClipPlayer::Stop() {
    Rewind();
    Begin(nullptr);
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
    const Stretch stretch = Advance(delta);
    m_members.Apply(*clip, 1);
    if (stretch.HasEnded) Stop(); // before the calls, which may play another one
    MakeCalls(clip, stretch);
}

} // namespace platform
