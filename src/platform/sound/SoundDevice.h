#pragma once

#include <memory>

#include <AL/alc.h>

namespace platform {

// An open audio device. Buffers and voices share its ownership, so it closes after the last of them.
class SoundDevice {
public:
    // Returns null if the machine has no audio device.
    static std::shared_ptr<SoundDevice> Open();
    ~SoundDevice();
    SoundDevice(const SoundDevice&) = delete;

    void SetPaused(bool paused);

private:
    SoundDevice() = default;

    ALCdevice* m_device = nullptr;
    ALCcontext* m_context = nullptr;
};

} // namespace platform
