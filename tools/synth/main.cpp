#include "Mixer.h"
#include "ScoreReader.h"

#include <cmath>
#include <cstdint>
#include <cstdio>
#include <fstream>

namespace {

void AppendLittleEndian(std::string& bytes, uint32_t number, int size) {
    for (int i = 0; i < size; ++i) bytes += static_cast<char>(number >> 8 * i);
}

std::string ToWav(const synth::Signal& signal) {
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
    for (const float sample : signal) AppendLittleEndian(bytes, std::lround(sample * INT16_MAX), sampleSize);
    return bytes;
}

void WriteFile(const std::string& path, const std::string& bytes) {
    std::ofstream file(path, std::ios::binary);
    file << bytes;
    file.close();
    if (!file) synth::Fail(path, "the file cannot be written");
}

} // namespace

int main(int count, char** arguments) {
    if (count < 3 || !std::string_view(arguments[count - 1]).ends_with(".wav")) {
        std::fputs("Usage: synth [LIBRARY.xml...] SOUND.xml OUTPUT.wav\n"
                   "tools/synth/Score.h describes the format.\n",
                   stderr);
        return 2;
    }
    try {
        synth::ScoreReader reader;
        for (int i = 1; i < count - 2; ++i) reader.ReadLibrary(arguments[i]);
        WriteFile(arguments[count - 1], ToWav(synth::Mix(reader.ReadSound(arguments[count - 2]))));
        return 0;
    } catch (const std::exception& error) {
        std::fprintf(stderr, "%s\n", error.what());
        return 1;
    }
}
