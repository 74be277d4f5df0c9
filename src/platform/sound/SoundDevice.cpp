#include "platform/sound/SoundDevice.h"

#include <AL/alext.h>

namespace platform {

std::shared_ptr<SoundDevice> SoundDevice::Open() {
    std::shared_ptr<SoundDevice> opened(new SoundDevice);
    opened->m_device = alcOpenDevice(nullptr);
    if (!opened->m_device) return nullptr;
    opened->m_context = alcCreateContext(opened->m_device, nullptr);
    return alcMakeContextCurrent(opened->m_context) ? opened : nullptr;
}

SoundDevice::~SoundDevice() {
    if (alcGetCurrentContext() == m_context) alcMakeContextCurrent(nullptr);
    if (m_context) alcDestroyContext(m_context);
    if (m_device) alcCloseDevice(m_device);
}

void SoundDevice::SetPaused(bool paused) {
    const auto change = reinterpret_cast<LPALCDEVICEPAUSESOFT>(
        alcGetProcAddress(m_device, paused ? "alcDevicePauseSOFT" : "alcDeviceResumeSOFT"));
    if (change) change(m_device);
}

} // namespace platform
