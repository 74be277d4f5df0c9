#include "platform/sound/SoundDevice.h"

#include <cstdlib>
#include <dlfcn.h>

#include <AL/alext.h>

namespace platform {
namespace {

void Ignore(const char* /*file*/, int, const char* /*function*/, int, const char* /*format*/, ...) {}

// OpenAL and ALSA print long diagnostics when there is no device. SoundOutput prints one sentence instead.
void SilenceSoundLibraries() {
    setenv("ALSOFT_LOGLEVEL", "0", 0);
    void* const alsa = dlopen("libasound.so.2", RTLD_LAZY);
    if (!alsa) return;
    const auto setHandler =
        reinterpret_cast<int (*)(decltype(&Ignore))>(dlsym(alsa, "snd_lib_error_set_handler"));
    if (setHandler) setHandler(&Ignore);
}

} // namespace

std::shared_ptr<SoundDevice> SoundDevice::Open() {
    SilenceSoundLibraries();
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
