#pragma once

#include <memory>

#include <AL/alc.h>

namespace platform {

// An open loudspeaker. Whoever has something on it holds it, so it closes behind the last one.
class SoundDevice {
public:
    // None when the machine has no loudspeaker.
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
