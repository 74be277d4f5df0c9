#pragma once

#include "platform/sound/SoundChannel.h"

#include <chrono>
#include <memory>

#include <AL/alc.h>
#include <AL/alext.h>

namespace platform {

// An open audio device with its channels. Only one may exist at a time.
class SoundDevice {
public:
    // Stops OpenAL and ALSA from printing diagnostics. It changes the environment, so call it on the main
    // thread, before Open().
    static void SilenceLibraries();
    // Returns null if the machine has no audio device. This can take long, and may run on any thread.
    static std::unique_ptr<SoundDevice> Open();
    // Opens a device without speakers, whose mix the caller takes with Render().
    static std::unique_ptr<SoundDevice> OpenLoopback(int framesPerSecond);
    ~SoundDevice();
    SoundDevice(const SoundDevice&) = delete;

    // Returns null if all channels are in use. The channel ends with the device.
    std::shared_ptr<SoundChannel> FindFreeChannel();
    std::span<const std::shared_ptr<SoundChannel>> Channels() const { return m_channels; }
    void RemoveChannels() { m_channels.clear(); }
    // True if the player has changed to another device, and some seconds after the sound server has ended or
    // the device was unplugged.
    bool NeedsReplacement();
    // Call this every frame.
    void Update();
    void SetPaused(bool paused);
    // Mixes the next stereo frames of a loopback device. Full scale is 1.
    void Render(std::span<float> samples);

private:
    SoundDevice() = default;
    static std::unique_ptr<SoundDevice> Create(ALCdevice* device, std::vector<ALCint> attributes);

    ALCdevice* m_device = nullptr;
    ALCcontext* m_context = nullptr;
    std::vector<std::shared_ptr<SoundChannel>> m_channels;
    bool m_isLoopback = false;
    ALCint64SOFT m_clock = -1; // at the last check
    std::chrono::steady_clock::time_point m_nextCheck;
};

} // namespace platform
