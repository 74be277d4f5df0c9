#pragma once

#include "platform/animation/ClipHolder.h"

namespace platform {

// Plays one of its clips at a time.
class ClipPlayer : public ClipHolder {
    REFLECTED
public:
    std::string clip;               // the name of the current clip
    bool playAutomatically = false; // plays the current clip whenever the component is enabled

    // Plays the current clip from its current time, which is 0 unless SetTime() has changed it.
    void Play();
    // Makes the clip current and plays it from the start. Does nothing if there is no such clip.
    void Play(const std::string& name);
    bool IsPlaying() const { return m_playing != nullptr; }
    // The animated members keep their current values.
    void Stop();
    void Rewind() { SetTime(clip, 0); }

    // Returns 0 if there is no such clip.
    float TimeOf(std::string_view name);
    void SetTime(std::string_view name, float seconds);
    void SetSpeed(std::string_view name, float speed);
    // The blend weight of the playing clip. At 0 the members have the values they had before it started.
    // Play() resets it to 1.
    float Weight() const { return m_playing ? m_playing->Weight : 0; }
    void FadeOut(float seconds);

protected:
    void OnEnable() override;
    void Animate(float delta) override;

private:
    float m_fadeRate = 0; // weight per second
};

} // namespace platform
