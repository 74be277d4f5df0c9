#include "platform/sound/SoundOutput.h"

#include "platform/Errors.h"
#include "platform/log/Console.h"
#include "platform/sound/SoundDevice.h"

#include <thread>

namespace platform {

SoundOutput::SoundOutput() = default;

// The program should not exit while the thread is inside OpenAL. But a sound server that does not answer must
// not keep the game from closing.
SoundOutput::~SoundOutput() {
    constexpr std::chrono::seconds timeout(1);
    if (IsOpening() && m_opening.wait_for(timeout) == std::future_status::ready) m_opening.get();
}

void SoundOutput::BeginOpening() {
    SoundDevice::SilenceLibraries();
    std::packaged_task open(&SoundDevice::Open);
    m_opening = open.get_future();
    std::thread(std::move(open)).detach();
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
    ++m_frame;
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

bool SoundOutput::IsCovered(const SoundClip& clip, int64_t startFrame, const SoundChannel::Settings& settings,
                            float mixerGain) const {
    return m_device && std::ranges::any_of(m_device->Channels(), [&](const SoundChannel& channel) {
               return channel.Covers(clip, startFrame, settings, mixerGain);
           });
}

} // namespace platform
