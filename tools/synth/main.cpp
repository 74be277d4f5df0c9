/*
 * Runs the synthesiser from the command line: it reads the libraries and then the sound, mixes it
 * and writes a WAV file, or it measures existing WAV files. Errors thrown on the way end in main,
 * which prints them and returns 1; wrong arguments return 2.
 */
#include "Loudness.h"
#include "Mixer.h"
#include "ScoreReader.h"

#include <cmath>
#include <cstdint>
#include <cstdio>
#include <fstream>

namespace {

// Puts the lowest byte first: 32000, or 0x7D00, becomes 00 7D 00 00 in four bytes.
void AppendLittleEndian(std::string& bytes, uint32_t number, int size) {
    for (int i = 0; i < size; ++i) bytes += static_cast<char>(number >> 8 * i);
}

std::string ToWav(const synth::Signal& signal) {
    // The header size counts what follows the first size field: 4 bytes for WAVE, 24 for the
    // format chunk, and 8 for the name and size of the data chunk.
    constexpr uint32_t sampleSize = 2, formatSize = 16, headerSize = 36, pcm = 1, channels = 1;
    const uint32_t dataSize = signal.size() * sampleSize;
    std::string bytes = "RIFF";
    AppendLittleEndian(bytes, headerSize + dataSize, 4);
    bytes += "WAVEfmt ";
    AppendLittleEndian(bytes, formatSize, 4);
    AppendLittleEndian(bytes, pcm, 2);
    AppendLittleEndian(bytes, channels, 2);
    AppendLittleEndian(bytes, synth::sampleRate, 4);
    AppendLittleEndian(bytes, synth::sampleRate * sampleSize, 4);
    AppendLittleEndian(bytes, sampleSize, 2);
    AppendLittleEndian(bytes, sampleSize * 8, 2);
    bytes += "data";
    AppendLittleEndian(bytes, dataSize, 4);
    // Samples must be within full scale, as only the low 16 bits are kept. A negative number keeps
    // its two's complement in them, so -1 becomes FF FF.
    for (const float sample : signal) AppendLittleEndian(bytes, std::lround(sample * INT16_MAX), sampleSize);
    return bytes;
}

synth::Signal ReadWav(const std::string& path) {
    std::ifstream file(path, std::ios::binary);
    const std::string bytes(std::istreambuf_iterator<char>(file), {});
    // The header of an empty signal serves as the model. Everything from WAVE to the word data
    // must match it, so a file with another chunk before its samples is refused. A file that
    // cannot be opened gives no bytes and fails here too.
    const std::string head = ToWav({});
    constexpr size_t start = 8, length = 32; // what lies between the two sizes
    if (bytes.size() < head.size() || bytes.compare(start, length, head, start, length) != 0)
        synth::Fail(path, "this is no 16-bit mono WAV file at " + std::to_string(synth::sampleRate) + " Hz");
    synth::Signal signal;
    for (size_t i = head.size(); i + 1 < bytes.size(); i += 2) {
        // The low byte must be unsigned, or its sign would overwrite the high byte.
        const auto sample = static_cast<int16_t>(static_cast<uint8_t>(bytes[i]) | bytes[i + 1] << 8);
        signal.push_back(sample / static_cast<float>(INT16_MAX));
    }
    return signal;
}

void PrintLoudness(const std::string& path) {
    const synth::Signal signal = ReadWav(path);
    const synth::Signal onPhone = synth::PlayOnPhone(signal);
    std::printf("%6.1f %6.1f %6.1f %6.1f %6.1f  %s\n", synth::MeanLoudness(signal),
                synth::HighestLoudness(signal), synth::MeanLoudness(onPhone), synth::HighestLoudness(onPhone),
                synth::ToDecibels(synth::Peak(signal)), path.c_str());
}

void WriteFile(const std::string& path, const std::string& bytes) {
    std::ofstream file(path, std::ios::binary);
    file << bytes;
    // Closing writes out what is still buffered, so only the check after it notices a full disk.
    // It also catches a file that did not open.
    file.close();
    if (!file) synth::Fail(path, "the file cannot be written");
}

} // namespace

int main(int count, char** arguments) {
    // The ending is checked in both modes, so a forgotten output name does not overwrite the
    // sound's XML.
    if (count < 3 || !std::string_view(arguments[count - 1]).ends_with(".wav")) {
        std::fputs("Usage: synth [LIBRARY.xml...] SOUND.xml OUTPUT.wav\n"
                   "       synth --loudness CLIP.wav...\n"
                   "tools/synth/Score.h describes the format. --loudness prints in LUFS the mean and the\n"
                   "loudest 100 ms, the same two through a phone's loudspeaker, and the peak in dB.\n",
                   stderr);
        return 2;
    }
    try {
        if (arguments[1] == std::string_view("--loudness")) {
            for (int i = 2; i < count; ++i) PrintLoudness(arguments[i]);
            return 0;
        }
        synth::ScoreReader reader;
        // A library can use the patterns of those before it.
        for (int i = 1; i < count - 2; ++i) reader.ReadLibrary(arguments[i]);
        // The whole sound is computed before the file is opened, so a mistake in the score leaves
        // an earlier output as it was.
        WriteFile(arguments[count - 1], ToWav(synth::Mix(reader.ReadSound(arguments[count - 2]))));
        return 0;
    } catch (const std::exception& error) {
        std::fprintf(stderr, "%s\n", error.what());
        return 1;
    }
}
