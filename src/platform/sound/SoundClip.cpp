/*
 * Holds 16-bit samples either in memory or as a place in a WAV file. The file constructor walks
 * the chunks once, checks the format and keeps only the offset and size of the samples. Read()
 * then serves both kinds, and an empty m_file marks a clip in memory.
 */
#include "platform/sound/SoundClip.h"

#include "platform/Errors.h"
#include "platform/text/Format.h"

#include <bit>
#include <fcntl.h>
#include <fstream>
#include <unistd.h>

namespace platform {
namespace {

static_assert(std::endian::native == std::endian::little, "WAV files are read without swapping bytes");

struct WaveChunk {
    std::array<char, 4> Id;
    uint32_t Size;

    bool Is(std::string_view id) const { return std::ranges::equal(Id, id); }
};

// The fields add up to 16 bytes without padding, so the start of a "fmt " chunk can be read
// straight into them.
struct WaveFormat {
    uint16_t Encoding;
    uint16_t Channels;
    uint32_t FramesPerSecond;
    uint32_t BytesPerSecond;
    uint16_t BytesPerFrame;
    uint16_t BitsPerSample;

    bool IsSupported() const {
        constexpr uint16_t pcm = 1;
        constexpr uint32_t highestRate = 192000;
        return Encoding == pcm && BitsPerSample == 16 && (Channels == 1 || Channels == 2) &&
               FramesPerSecond > 0 && FramesPerSecond <= highestRate;
    }
};

// A read that fails leaves the missing bytes zero and the stream in a failed state, which
// require() detects.
template <class T>
T ReadWaveRecord(std::istream& stream) {
    T record{};
    stream.read(reinterpret_cast<char*>(&record), sizeof(record));
    return record;
}

} // namespace

DESCRIBE_ASSET(SoundClip, Asset)

std::shared_ptr<Asset> SoundClip::LoadFile(const std::filesystem::path& file) {
    return std::make_shared<SoundClip>(file);
}

SoundClip::SoundClip(const std::filesystem::path& waveFile) : m_file(std::filesystem::absolute(waveFile)) {
    std::ifstream stream(m_file, std::ios::binary);
    // Each call also tests the stream, so require(true, ...) in the loop below throws once the
    // chunks run out.
    const auto require = [&](bool condition, std::string_view problem) {
        if (!stream || !condition) throw DataError(Format("{0}: {1}", waveFile.string(), problem));
    };
    require(ReadWaveRecord<WaveChunk>(stream).Is("RIFF"), "cannot be read as a WAV file");
    stream.ignore(4); // "WAVE"

    WaveFormat format{};
    WaveChunk chunk{};
    while (!(chunk = ReadWaveRecord<WaveChunk>(stream)).Is("data")) {
        require(true, "the WAV file has no samples");
        // Chunks are padded to an even length: one of 5 bytes is followed by the next after 6.
        // Seeking there also skips whatever a longer "fmt " chunk holds beyond WaveFormat.
        const int64_t next = static_cast<int64_t>(stream.tellg()) + chunk.Size + chunk.Size % 2;
        if (chunk.Is("fmt ")) format = ReadWaveRecord<WaveFormat>(stream);
        stream.seekg(next);
    }
    // Without a "fmt " chunk before the samples, format is still all zero and fails here.
    require(format.IsSupported(), "sounds must be 16-bit mono or stereo");
    m_dataOffset = stream.tellg();
    require(m_dataOffset + chunk.Size <= stream.seekg(0, std::ios::end).tellg(), "the WAV file is cut short");
    m_channels = format.Channels;
    m_framesPerSecond = static_cast<int>(format.FramesPerSecond);
    // The divisions drop an incomplete last frame: 10 bytes of stereo are 5 samples, hence 2
    // frames.
    m_frameCount = chunk.Size / sizeof(int16_t) / format.Channels;
}

SoundClip::SoundClip(std::vector<int16_t> samples, int framesPerSecond, int channels)
    : m_samples(std::move(samples)),
      m_frameCount(std::ssize(m_samples) / channels),
      m_framesPerSecond(framesPerSecond),
      m_channels(channels) {}

// Only the upper end is clamped, so firstFrame must not be negative. In a stereo clip of 100
// frames, reading 10 samples from frame 98 gives first = 196 and count = 4, and the other 6 become
// silence.
void SoundClip::Read(int64_t firstFrame, std::span<int16_t> samples) const {
    const int64_t first = std::min(firstFrame, m_frameCount) * m_channels;
    std::size_t count = std::min<std::size_t>(samples.size(), m_frameCount * m_channels - first);
    if (m_file.empty())
        std::copy_n(m_samples.begin() + first, count, samples.begin());
    else
        count = ReadFromFile(first, samples.first(count));
    std::ranges::fill(samples.subspan(count), 0);
}

// Returns the number of samples read. Unlike a stream, these calls allocate nothing.
std::size_t SoundClip::ReadFromFile(int64_t firstSample, std::span<int16_t> samples) const {
    const int file = open(m_file.c_str(), O_RDONLY | O_CLOEXEC);
    if (file < 0) return 0;
    const ssize_t bytes =
        pread(file, samples.data(), samples.size_bytes(), m_dataOffset + firstSample * sizeof(int16_t));
    close(file);
    // An error returns -1 and counts as no samples, which Read() turns into silence.
    return std::max<ssize_t>(bytes, 0) / sizeof(int16_t);
}

} // namespace platform
