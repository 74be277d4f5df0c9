#pragma once

#include "platform/data/Asset.h"

#include <array>
#include <cstdint>
#include <filesystem>
#include <memory>
#include <span>
#include <vector>

namespace platform {

// A sound asset: 16-bit samples, mono or stereo. The samples of a file stay on disk and are read while the
// clip plays, so loading a long tune takes no time and no memory.
class SoundClip : public Asset {
    REFLECTED
public:
    static constexpr std::array<std::string_view, 1> FileExtensions{".wav"};
    static std::shared_ptr<Asset> LoadFile(const std::filesystem::path& file); // throws DataError

    explicit SoundClip(const std::filesystem::path& waveFile); // throws DataError
    SoundClip(std::vector<int16_t> samples, int framesPerSecond, int channels = 1);

    // A frame is one sample of each channel.
    int64_t FrameCount() const { return m_frameCount; }
    int FramesPerSecond() const { return m_framesPerSecond; }
    int Channels() const { return m_channels; }
    double Length() const { return static_cast<double>(m_frameCount) / m_framesPerSecond; } // in seconds

    // Fills `samples` with interleaved frames. What lies past the end or cannot be read is silence.
    void Read(int64_t firstFrame, std::span<int16_t> samples) const;

private:
    std::size_t ReadFromFile(int64_t firstSample, std::span<int16_t> samples) const;

    std::vector<int16_t> m_samples; // only for a clip without a file
    std::filesystem::path m_file;
    int64_t m_dataOffset = 0; // in bytes
    int64_t m_frameCount = 0;
    int m_framesPerSecond = 0;
    int m_channels = 0;
};

} // namespace platform
