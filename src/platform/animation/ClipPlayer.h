#pragma once

#include "platform/animation/ClipHolder.h"

namespace platform {

// Plays one of its clips at a time.
class ClipPlayer : public ClipHolder {
    REFLECTED
public:
    const std::string& CurrentClip() const { return m_clip; }
    void SetCurrentClip(std::string clip) { m_clip = std::move(clip); }

    // The current clip, from where its time stands: its beginning, unless somebody has set it.
    void Play();
    // From its beginning; it becomes the current one. A clip that is not there is skipped.
    void Play(const std::string& clip);
    bool IsPlaying() const { return m_playing != nullptr; }
    // The members stay where they are.
    void Stop();
    void Rewind() { SetTime(m_clip, 0); }

    // 0 when there is no such clip.
    float TimeOf(std::string_view clip);
    void SetTime(std::string_view clip, float seconds);
    void SetSpeed(std::string_view clip, float speed);
    // How much of the playing clip is seen: at 0 its members stand where they stood before. Each Play()
    // begins with 1.
    float Weight() const { return m_playing ? m_playing->Weight : 0; }
    void FadeOut(float seconds);

protected:
    void OnEnable() override;
    void Animate(float delta) override;

private:
    std::string m_clip;
    bool m_playAutomatically = false; // whenever the component is switched on
    float m_fadeRate = 0;             // a second
};

} // namespace platform
