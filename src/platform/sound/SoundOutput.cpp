#include "platform/sound/SoundOutput.h"

#include "platform/Errors.h"
#include "platform/log/Console.h"
#include "platform/sound/SoundDevice.h"

namespace platform {

SoundOutput::SoundOutput() = default;
SoundOutput::~SoundOutput() = default;

void SoundOutput::BeginOpening() {
    SoundDevice::SilenceLibraries();
    m_opening = std::async(std::launch::async, &SoundDevice::Open);
}

void SoundOutput::FinishOpening() {
    m_device = m_opening.get();
    if (!m_device)
        Console::NotifyUser("There is no sound device, so the game is silent: connect one, or install the "
                            "package pipewire-audio.");
}

SoundDevice& SoundOutput::OpenLoopback(int framesPerSecond) {
    m_device = SoundDevice::OpenLoopback(framesPerSecond);
    if (!m_device) throw Error("OpenAL has no loopback device; install OpenAL Soft");
    return *m_device;
}

void SoundOutput::Update() {
    if (IsOpening() && m_opening.wait_for(std::chrono::seconds(0)) == std::future_status::ready)
        FinishOpening();
    if (m_device) m_device->Update();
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

SoundChannel* SoundOutput::FindFreeChannel() { return m_device ? m_device->FindFreeChannel() : nullptr; }

} // namespace platform
