#include "platform/sound/SoundClip.h"

#include "platform/Errors.h"
#include "platform/sound/SoundDevice.h"
#include "platform/text/Format.h"

#include <AL/al.h>
#include <SDL.h>

namespace platform {

DESCRIBE_ASSET(SoundClip, Asset)

struct SoundClip::Buffer {
    explicit Buffer(std::shared_ptr<SoundDevice> device) : Device(std::move(device)) { alGenBuffers(1, &Id); }
    ~Buffer() { alDeleteBuffers(1, &Id); }
    Buffer(const Buffer&) = delete;

    std::shared_ptr<SoundDevice> Device;
    ALuint Id = 0;
};

SoundClip::SoundClip(std::vector<int16_t> samples, int samplesPerSecond, int channels)
    : m_samples(std::move(samples)), m_samplesPerSecond(samplesPerSecond), m_channels(channels) {}

std::shared_ptr<Asset> SoundClip::LoadFile(const std::filesystem::path& file) {
    SDL_AudioSpec spec;
    Uint8* bytes = nullptr;
    Uint32 length = 0;
    if (!SDL_LoadWAV(file.c_str(), &spec, &bytes, &length)) {
        throw DataError(Format("{0}: {1}", file.string(), SDL_GetError()));
    }
    std::vector<int16_t> samples(length / sizeof(int16_t));
    std::memcpy(samples.data(), bytes, samples.size() * sizeof(int16_t));
    SDL_FreeWAV(bytes);
    if (spec.format != AUDIO_S16LSB || spec.channels > 2) {
        throw DataError(Format("{0}: sounds must be 16-bit mono or stereo", file.string()));
    }
    return std::make_shared<SoundClip>(std::move(samples), spec.freq, spec.channels);
}

double SoundClip::Length() const {
    return static_cast<double>(m_samples.size()) / m_channels / m_samplesPerSecond;
}

unsigned SoundClip::BufferOn(const std::shared_ptr<SoundDevice>& device) const {
    if (!m_buffer || m_buffer->Device != device) {
        m_buffer = std::make_shared<Buffer>(device);
        alBufferData(m_buffer->Id, m_channels == 1 ? AL_FORMAT_MONO16 : AL_FORMAT_STEREO16, m_samples.data(),
                     static_cast<ALsizei>(m_samples.size() * sizeof(int16_t)), m_samplesPerSecond);
    }
    return m_buffer->Id;
}

} // namespace platform
