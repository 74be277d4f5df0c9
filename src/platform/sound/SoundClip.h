#pragma once

#include "platform/data/Asset.h"

#include <array>
#include <cstdint>
#include <filesystem>
#include <memory>
#include <vector>

namespace platform {

class SoundDevice;

// A sound asset: 16-bit samples, mono or stereo.
class SoundClip : public Asset {
    REFLECTED
public:
    static constexpr std::array<std::string_view, 1> FileExtensions{".wav"};
    static std::shared_ptr<Asset> LoadFile(const std::filesystem::path& file); // throws DataError

    SoundClip(std::vector<int16_t> samples, int samplesPerSecond, int channels = 1);

    double Length() const; // in seconds

    // Returns the OpenAL buffer on this device. The first call uploads the samples.
    unsigned BufferOn(const std::shared_ptr<SoundDevice>& device) const;

private:
    struct Buffer;

    std::vector<int16_t> m_samples;
    int m_samplesPerSecond;
    int m_channels;
    mutable std::shared_ptr<Buffer> m_buffer;
};

} // namespace platform
