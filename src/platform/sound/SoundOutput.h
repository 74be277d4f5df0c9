#pragma once

#include <map>
#include <memory>
#include <string>

namespace platform {

class SoundDevice;

// Where all sounds come together: the loudspeaker and the mixer. Until it is opened, and on a machine without
// a loudspeaker, sounds run their time in silence.
class SoundOutput {
public:
    static constexpr float SilentDecibels = -80;

    void Open();
    // Everything falls silent and goes on where it was.
    void SetPaused(bool paused);

    // The mixer's volumes are known by name and 0 dB until they are set.
    void SetDecibels(const std::string& volume, float decibels);
    // The factor that a volume stands for. The reference stays good as long as the output.
    const float& GainOf(const std::string& volume);

    const std::shared_ptr<SoundDevice>& Device() const { return m_device; }

private:
    std::shared_ptr<SoundDevice> m_device;
    std::map<std::string, float> m_gains;
};

} // namespace platform
