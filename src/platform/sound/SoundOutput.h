#pragma once

#include "platform/sound/SoundChannel.h"

#include <functional>
#include <future>
#include <map>
#include <memory>
#include <string>

namespace platform {

class SoundDevice;

// The audio device and the mixer.
// Until the device is open, or without one, sounds play silently for their normal duration.
class SoundOutput {
public:
    static constexpr float SilentDecibels = -80;

    SoundOutput();
    ~SoundOutput();

    // Opens the machine's device on another thread, as soon as there is one. A later Update() starts using
    // it, and replaces it when it is lost or the player changes to another.
    void BeginOpening();
    bool IsOpening() const { return m_opening.valid(); }
    // Opens a device for tests; see SoundDevice::OpenLoopback().
    SoundDevice& OpenLoopback(int framesPerSecond);

    // Call this every frame.
    void Update();
    // Pauses or resumes all sounds.
    void SetPaused(bool paused);

    // Mixer volumes are identified by name and default to 0 dB.
    void SetDecibels(const std::string& volume, float decibels);
    // The linear gain of a mixer volume. The reference is valid for the lifetime of the output.
    const float& GainOf(const std::string& volume);

    // Returns null without a device, or if all its channels are in use.
    std::shared_ptr<SoundChannel> FindFreeChannel();
    // See SoundChannel::Covers().
    bool IsCovered(const SoundClip& clip, int64_t startFrame, const SoundChannel::Settings& settings,
                   float mixerGain) const;
    // How often Update() was called.
    int64_t Frame() const { return m_frame; }

    // If set, this is called for every clip that starts, with or without a device.
    std::function<void(const SoundClip&)> OnClipStarted;

private:
    std::map<std::string, float> m_gains;
    std::future<std::unique_ptr<SoundDevice>> m_opening;
    std::promise<void> m_endOfOpening; // stops the thread's wait for a device
    int64_t m_frame = 0;
    std::unique_ptr<SoundDevice> m_device;
};

} // namespace platform
