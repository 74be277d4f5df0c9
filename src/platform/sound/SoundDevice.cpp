/*
 * Opens an OpenAL device, real or loopback, and ties its context and channels to one object. Both
 * ways of opening end in Create(), which makes the context current because the channels' OpenAL
 * calls act on the current one. Pausing and rendering use extension functions that are looked up
 * by name at each call.
 */
#include "platform/sound/SoundDevice.h"

#include <cstdlib>
#include <dlfcn.h>

#include <AL/alext.h>

namespace platform {
namespace {

// A stopped sound keeps its channel until its queue is empty. The busiest moments of a run use about 40.
constexpr int soundChannelCount = 64;

void Ignore(const char* /*file*/, int, const char* /*function*/, int, const char* /*format*/, ...) {}

template <class Function>
Function FindAlcExtension(ALCdevice* device, const char* name) {
    return reinterpret_cast<Function>(alcGetProcAddress(device, name));
}

} // namespace

void SoundDevice::SilenceLibraries() {
    void* const alsa = dlopen("libasound.so.2", RTLD_LAZY);
    if (!alsa) return;
    const auto setHandler =
        reinterpret_cast<int (*)(decltype(&Ignore))>(dlsym(alsa, "snd_lib_error_set_handler"));
    // The library is not closed afterwards, so it stays loaded with this handler in place.
    if (setHandler) setHandler(&Ignore);
}

std::unique_ptr<SoundDevice> SoundDevice::Open() {
    // The limiter turns a peak of many sounds down instead of clipping it.
    return Create(alcOpenDevice(nullptr), {ALC_OUTPUT_LIMITER_SOFT, ALC_TRUE});
}

std::unique_ptr<SoundDevice> SoundDevice::OpenLoopback(int framesPerSecond) {
    // There is no device to ask yet, hence the null. If the extension is absent, Create() gets a
    // null device and returns null.
    const auto open = FindAlcExtension<LPALCLOOPBACKOPENDEVICESOFT>(nullptr, "alcLoopbackOpenDeviceSOFT");
    return Create(open ? open(nullptr) : nullptr,
                  {ALC_FORMAT_CHANNELS_SOFT, ALC_STEREO_SOFT, ALC_FORMAT_TYPE_SOFT, ALC_FLOAT_SOFT,
                   ALC_FREQUENCY, framesPerSecond, ALC_OUTPUT_LIMITER_SOFT, ALC_FALSE});
}

// Takes ownership of `device`. Once `created` holds it, a failure below closes it through the
// destructor.
std::unique_ptr<SoundDevice> SoundDevice::Create(ALCdevice* device, std::vector<ALCint> attributes) {
    if (!device) return nullptr;
    std::unique_ptr<SoundDevice> created(new SoundDevice);
    created->m_device = device;
    // OpenAL reads the attributes as pairs of name and value up to a terminating zero.
    attributes.push_back(0);
    created->m_context = alcCreateContext(device, attributes.data());
    if (!created->m_context || !alcMakeContextCurrent(created->m_context)) return nullptr;
    created->m_channels.resize(soundChannelCount);
    return created;
}

// The order matters: channels delete their sources and buffers through the current context, a
// context should not be current when it is destroyed, and a device can be closed only after its
// contexts are gone.
SoundDevice::~SoundDevice() {
    m_channels.clear();
    if (alcGetCurrentContext() == m_context) alcMakeContextCurrent(nullptr);
    if (m_context) alcDestroyContext(m_context);
    alcCloseDevice(m_device);
}

// Takes the first one, so that most channels never allocate their buffers.
SoundChannel* SoundDevice::FindFreeChannel() {
    const auto found = std::ranges::find_if(m_channels, &SoundChannel::IsFree);
    return found == m_channels.end() ? nullptr : &*found;
}

void SoundDevice::Update() {
    for (SoundChannel& channel : m_channels) channel.Update();
}

void SoundDevice::SetPaused(bool paused) {
    const auto change = FindAlcExtension<LPALCDEVICEPAUSESOFT>(m_device, paused ? "alcDevicePauseSOFT"
                                                                                : "alcDeviceResumeSOFT");
    if (change) change(m_device);
}

void SoundDevice::Render(std::span<float> samples) {
    const auto render = FindAlcExtension<LPALCRENDERSAMPLESSOFT>(m_device, "alcRenderSamplesSOFT");
    // The function counts frames, and OpenLoopback() asks for stereo: 960 floats are 480 frames.
    render(m_device, samples.data(), static_cast<ALCsizei>(samples.size() / 2));
}

} // namespace platform
