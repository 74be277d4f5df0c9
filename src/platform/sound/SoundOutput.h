#pragma once

#include <map>
#include <memory>
#include <string>

namespace platform {

class SoundDevice;

// The audio device and the mixer.
// Before Open(), or without a device, sounds play silently for their normal duration.
class SoundOutput {
public:
    static constexpr float SilentDecibels = -80;

    void Open();
    // Pauses or resumes all sounds.
    void SetPaused(bool paused);

    // Mixer volumes are identified by name and default to 0 dB.
    void SetDecibels(const std::string& volume, float decibels);
    // The linear gain of a mixer volume. The reference is valid for the lifetime of the output.
    const float& GainOf(const std::string& volume);

    const std::shared_ptr<SoundDevice>& Device() const { return m_device; }

private:
    std::shared_ptr<SoundDevice> m_device;
    std::map<std::string, float> m_gains;
};

} // namespace platform
