#include "platform/sound/SoundDevice.h"

#include <atomic>
#include <cstdlib>
#include <dlfcn.h>

namespace platform {
namespace {

// A stopped sound keeps its channel until its queue is empty. The busiest moments of a run use about 40.
constexpr int soundChannelCount = 64;

// Longer than a wireless headset needs to begin.
constexpr std::chrono::seconds clockCheckInterval(3);

void Ignore(const char* /*file*/, int, const char* /*function*/, int, const char* /*format*/, ...) {}

template <class Function>
Function FindAlcExtension(ALCdevice* device, const char* name) {
    return reinterpret_cast<Function>(alcGetProcAddress(device, name));
}

std::atomic<bool> hasDefaultChanged = false;

// OpenAL Soft 1.24 stays on its device when the player changes to headphones, but it reports the change.
void FollowDefaultDevice() {
    // From ALC_SOFT_system_events, which the headers of older versions lack.
    constexpr ALCenum playbackDevice = 0x19D4;
    constexpr ALCenum defaultDeviceChanged = 0x19D6;
    using Callback = void (*)(ALCenum event, ALCenum deviceType, ALCdevice*, ALCsizei, const ALCchar*, void*);
    const auto setCallback = FindAlcExtension<void (*)(Callback, void*)>(nullptr, "alcEventCallbackSOFT");
    const auto enable = FindAlcExtension<ALCboolean (*)(ALCsizei, const ALCenum*, ALCboolean)>(
        nullptr, "alcEventControlSOFT");
    if (!setCallback || !enable) return;
    const auto onChange = [](ALCenum, ALCenum deviceType, ALCdevice*, ALCsizei, const ALCchar*, void*) {
        if (deviceType == playbackDevice) hasDefaultChanged = true;
    };
    setCallback(onChange, nullptr);
    enable(1, &defaultDeviceChanged, ALC_TRUE);
}

} // namespace

void SoundDevice::SilenceLibraries() {
    void* const alsa = dlopen("libasound.so.2", RTLD_LAZY);
    if (!alsa) return;
    const auto setHandler =
        reinterpret_cast<int (*)(decltype(&Ignore))>(dlsym(alsa, "snd_lib_error_set_handler"));
    if (setHandler) setHandler(&Ignore);
}

std::unique_ptr<SoundDevice> SoundDevice::Open() {
    // The limiter turns a peak of many sounds down instead of clipping it.
    std::unique_ptr<SoundDevice> device = Create(alcOpenDevice(nullptr), {ALC_OUTPUT_LIMITER_SOFT, ALC_TRUE});
    FollowDefaultDevice();
    hasDefaultChanged = false;
    return device;
}

std::unique_ptr<SoundDevice> SoundDevice::OpenLoopback(int framesPerSecond) {
    const auto open = FindAlcExtension<LPALCLOOPBACKOPENDEVICESOFT>(nullptr, "alcLoopbackOpenDeviceSOFT");
    std::unique_ptr<SoundDevice> device =
        Create(open ? open(nullptr) : nullptr,
               {ALC_FORMAT_CHANNELS_SOFT, ALC_STEREO_SOFT, ALC_FORMAT_TYPE_SOFT, ALC_FLOAT_SOFT,
                ALC_FREQUENCY, framesPerSecond, ALC_OUTPUT_LIMITER_SOFT, ALC_FALSE});
    if (device) device->m_isLoopback = true;
    return device;
}

std::unique_ptr<SoundDevice> SoundDevice::Create(ALCdevice* device, std::vector<ALCint> attributes) {
    if (!device) return nullptr;
    std::unique_ptr<SoundDevice> created(new SoundDevice);
    created->m_device = device;
    attributes.push_back(0);
    created->m_context = alcCreateContext(device, attributes.data());
    if (!created->m_context || !alcMakeContextCurrent(created->m_context)) return nullptr;
    for (int i = 0; i < soundChannelCount; ++i)
        created->m_channels.push_back(std::make_shared<SoundChannel>());
    return created;
}

SoundDevice::~SoundDevice() {
    m_channels.clear();
    if (alcGetCurrentContext() == m_context) alcMakeContextCurrent(nullptr);
    if (m_context) alcDestroyContext(m_context);
    alcCloseDevice(m_device);
}

// Takes the first one, so that most channels never allocate their buffers.
std::shared_ptr<SoundChannel> SoundDevice::FindFreeChannel() {
    const auto found =
        std::ranges::find_if(m_channels, [](const auto& channel) { return channel->IsFree(); });
    return found == m_channels.end() ? nullptr : *found;
}

// OpenAL's PipeWire output does not report a lost connection, but the clock of a lost device always stops.
// That of a device that sleeps stops too. It is replaced until it wakes, which nobody hears.
bool SoundDevice::NeedsReplacement() {
    if (m_isLoopback) return false;
    if (hasDefaultChanged) return true;
    const auto now = std::chrono::steady_clock::now();
    if (now < m_nextCheck) return false;
    m_nextCheck = now + clockCheckInterval;
    ALCint64SOFT clock = 0;
    FindAlcExtension<LPALCGETINTEGER64VSOFT>(m_device, "alcGetInteger64vSOFT")(
        m_device, ALC_DEVICE_CLOCK_SOFT, 1, &clock);
    return std::exchange(m_clock, clock) == clock;
}

void SoundDevice::Update() {
    for (const auto& channel : m_channels) channel->Update();
}

void SoundDevice::SetPaused(bool paused) {
    const auto change = FindAlcExtension<LPALCDEVICEPAUSESOFT>(m_device, paused ? "alcDevicePauseSOFT"
                                                                                : "alcDeviceResumeSOFT");
    if (change) change(m_device);
    m_nextCheck = std::chrono::steady_clock::now() + clockCheckInterval; // the clock stands still in a pause
}

void SoundDevice::Render(std::span<float> samples) {
    const auto render = FindAlcExtension<LPALCRENDERSAMPLESSOFT>(m_device, "alcRenderSamplesSOFT");
    render(m_device, samples.data(), static_cast<ALCsizei>(samples.size() / 2));
}

} // namespace platform
