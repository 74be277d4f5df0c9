#include "platform/sound/SoundOutput.h"

#include "platform/Errors.h"
#include "platform/log/Console.h"
#include "platform/sound/SoundDevice.h"

#include <thread>

namespace platform {
namespace {

// Repeats the attempt, because the player may connect a device, or the sound server may start again.
std::unique_ptr<SoundDevice> ReplaceDevice(std::unique_ptr<SoundDevice> old, const std::future<void>& end) {
    constexpr std::chrono::seconds interval(2);
    old.reset(); // only one may exist
    std::unique_ptr<SoundDevice> device = SoundDevice::Open();
    if (!device)
        Console::NotifyUser("There is no sound device, so the game is silent: connect one, or install the "
                            "package pipewire-audio.");
    while (!device && end.wait_for(interval) == std::future_status::timeout) device = SoundDevice::Open();
    return device;
}

} // namespace

SoundOutput::SoundOutput() = default;

// The program should not exit while the thread is inside OpenAL. But a sound server that does not answer must
// not keep the game from closing.
SoundOutput::~SoundOutput() {
    constexpr std::chrono::seconds timeout(1);
    m_endOfOpening.set_value();
    if (IsOpening() && m_opening.wait_for(timeout) == std::future_status::ready) m_opening.get();
}

void SoundOutput::BeginOpening() {
    SoundDevice::SilenceLibraries();
    if (m_device) m_device->RemoveChannels(); // the voices use them on this thread
    std::packaged_task open(&ReplaceDevice);
    m_opening = open.get_future();
    m_endOfOpening = {};
    std::thread(std::move(open), std::move(m_device), m_endOfOpening.get_future()).detach();
}

SoundDevice& SoundOutput::OpenLoopback(int framesPerSecond) {
    m_device = nullptr; // only one may exist
    m_device = SoundDevice::OpenLoopback(framesPerSecond);
    if (!m_device) throw Error("OpenAL has no loopback device; install OpenAL Soft");
    return *m_device;
}

void SoundOutput::Update() {
    ++m_frame;
    if (IsOpening() && m_opening.wait_for(std::chrono::seconds(0)) == std::future_status::ready)
        m_device = m_opening.get();
    if (m_device && m_device->NeedsReplacement()) BeginOpening();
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

std::shared_ptr<SoundChannel> SoundOutput::FindFreeChannel() {
    return m_device ? m_device->FindFreeChannel() : nullptr;
}

bool SoundOutput::IsCovered(const SoundClip& clip, int64_t startFrame, const SoundChannel::Settings& settings,
                            float mixerGain) const {
    return m_device && std::ranges::any_of(m_device->Channels(), [&](const auto& channel) {
               return channel->Covers(clip, startFrame, settings, mixerGain);
           });
}

} // namespace platform
