#include "platform/sound/SoundOutput.h"

#include "platform/log/Console.h"
#include "platform/sound/SoundDevice.h"

namespace platform {

void SoundOutput::Open() {
    m_device = SoundDevice::Open();
    if (!m_device)
        Console::NotifyUser("There is no sound device, so the game is silent: connect one, or install the "
                            "package pipewire-audio.");
}

void SoundOutput::SetPaused(bool paused) {
    if (m_device) m_device->SetPaused(paused);
}

void SoundOutput::SetDecibels(const std::string& volume, float decibels) {
    m_gains[volume] = decibels <= SilentDecibels ? 0 : std::pow(10.0f, decibels / 20);
}

const float& SoundOutput::GainOf(const std::string& volume) {
    return m_gains.try_emplace(volume, 1.0f).first->second;
}

} // namespace platform
