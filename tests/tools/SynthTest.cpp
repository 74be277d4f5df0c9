#include "app/GameHost.h"
#include "platform/data/DataFile.h"
#include "platform/files/Files.h"
#include "tests/TestFolder.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <cmath>
#include <complex>
#include <cstring>
#include <numbers>
#include <span>
#include <sstream>

namespace {

using platform::Files;
using Path = std::filesystem::path;
using Samples = std::vector<double>;

constexpr double sampleRate = 32000;

Samples ReadWav(const Path& file) {
    constexpr size_t headerSize = 44;
    const std::string bytes = Files::ReadWhole(file).value();
    Samples samples;
    for (size_t i = headerSize; i < bytes.size(); i += sizeof(int16_t)) {
        int16_t sample = 0;
        std::memcpy(&sample, &bytes[i], sizeof(sample));
        samples.push_back(sample / 32768.0);
    }
    return samples;
}

std::span<const double> Excerpt(const Samples& samples, double start, double length) {
    return std::span(samples).subspan(std::lround(start * sampleRate), std::lround(length * sampleRate));
}

// The amplitude at one frequency, through a Hann window.
double AmplitudeAt(std::span<const double> samples, double hertz) {
    constexpr double turn = 2 * std::numbers::pi;
    std::complex<double> sum;
    for (size_t i = 0; i < samples.size(); ++i) {
        const double window = 1 - std::cos(turn * i / samples.size());
        sum += window * samples[i] * std::polar(1.0, turn * hertz * i / sampleRate);
    }
    return 2 * std::abs(sum) / samples.size();
}

// How far the strongest frequency within a semitone of `hertz` is from it.
int CentsOff(std::span<const double> samples, double hertz) {
    std::vector<double> amplitudes;
    for (int cents = -100; cents <= 100; ++cents)
        amplitudes.push_back(AmplitudeAt(samples, hertz * std::exp2(cents / 1200.0)));
    return static_cast<int>(std::ranges::max_element(amplitudes) - amplitudes.begin()) - 100;
}

// A click bends the waveform at the seam more sharply than anywhere in the 20 ms before it.
bool ClicksWhenRepeated(const Samples& samples) {
    const size_t size = samples.size();
    const auto bendAt = [&](size_t i) {
        return std::abs(samples[i % size] - 2 * samples[i - 1] + samples[i - 2]);
    };
    double sharpest = 0;
    for (size_t i = size - 640; i < size; ++i) sharpest = std::max(sharpest, bendAt(i));
    return bendAt(size) > 1.5 * sharpest;
}

class Synth : public testing::Test {
protected:
    static std::string Tool() {
        return Zephrun::GameHost::FindGeneratedData().parent_path() / "tools/synth/synth";
    }

    // Returns whether the tool succeeded. The sound can use the game's shared instruments.
    bool Run(const std::string& source) {
        Files::WriteWhole(m_folder / "sound.xml", source);
        const std::string command = "'" + Tool() + "' data/sounds/instruments.xml '" +
                                    m_folder / "sound.xml' '" + m_folder / "sound.wav' 2>'" +
                                    m_folder / "errors'";
        return std::system(command.c_str()) == 0;
    }

    Samples Render(const std::string& source) {
        EXPECT_TRUE(Run(source)) << Errors();
        return ReadWav(m_folder / "sound.wav");
    }

    std::string Errors() const { return Files::ReadWhole(m_folder / "errors").value(); }

    TestFolder m_folder;
};

TEST_F(Synth, InstrumentsAreInTune) {
    const struct {
        std::string Instrument, Note;
        double Hertz;
    } cases[] = {{"bass", "E2", 82.41},     {"harp", "Bb3", 233.08}, {"zither", "F#5", 739.99},
                 {"lute", "D6", 1174.66},   {"flute", "A4", 440},    {"flute", "D6/E6", 1318.51},
                 {"marimba", "F4", 349.23}, {"bell", "G6", 1567.98}, {"chime", "C7", 2093}};
    for (const auto& [instrument, note, hertz] : cases) {
        const Samples samples =
            Render("<sound level='-24'><track instrument='" + instrument + "'>" + note + "</track></sound>");
        EXPECT_NEAR(CentsOff(Excerpt(samples, 0.1, 0.2), hertz), 0, 4) << instrument << " " << note;
    }
}

TEST_F(Synth, PlaysTheNotationAtTheStatedLevel) {
    const Samples samples = Render(R"(<sound level="-20" tempo="120" bar="2">
        <pattern name="up">A4 -,E5? |</pattern>
        <track><tone/> @up @up^12*2 . A4+E5? |</track></sound>)");
    const double full = 0.1023 * std::numbers::sqrt2, soft = full / 2; // at 440 Hz, the ear loses 0.2 dB
    const struct {
        double Time, Hertz, Amplitude;
    } expected[] = {{0.1, 440, full},     {0.6, 440, full}, {0.85, 440, 0},
                    {0.85, 659.26, soft}, {1.1, 880, full}, {2.85, 1318.5, soft},
                    {3.2, 1318.5, 0},     {3.7, 440, soft}, {3.7, 659.26, soft}};
    for (const auto& [time, hertz, amplitude] : expected)
        EXPECT_NEAR(AmplitudeAt(Excerpt(samples, time, 0.1), hertz), amplitude, 0.003) << time << " s";
}

TEST_F(Synth, HighNotesDoNotAlias) {
    const Samples samples =
        Render("<sound level='-20'><track><tone wave='saw' hertz='7000'/></track></sound>");
    EXPECT_GT(AmplitudeAt(Excerpt(samples, 0.1, 0.2), 14000), 0.01);
    EXPECT_LT(AmplitudeAt(Excerpt(samples, 0.1, 0.2), sampleRate - 21000), 0.0001);
}

TEST_F(Synth, WrapsALoopsTailRoundToItsStart) {
    const Samples samples =
        Render("<sound level='-24' loop='true' reverb='0.3'><track instrument='bell' step='0.25'>"
               ". . . C4</track></sound>");
    EXPECT_EQ(samples.size(), sampleRate);
    EXPECT_GT(AmplitudeAt(Excerpt(samples, 0, 0.1), 261.63), 0.01);
    EXPECT_FALSE(ClicksWhenRepeated(samples));
    EXPECT_TRUE(ClicksWhenRepeated({samples.begin(), samples.end() - 60})); // half a period too short
}

TEST_F(Synth, RefusesABadFileWithItsLine) {
    const struct {
        std::string SecondLine, Error;
    } cases[] = {
        {"<track instrument='bell'></trick>", ":2: error: Start-end tags mismatch"},
        {"<track instrument='tuba'/>", ":2: error: the instrument \"tuba\""},
        {"<track><tone dacay='1'/></track>", ":2: error: <tone> has no attribute \"dacay\""},
        {"<track><tone decay='-1'/></track>", ":2: decay: error: \"-1\" is not a number"},
        {"<track><noise lowpass='1 200, 0.5 400'/></track>", ":2: lowpass: error: the times must increase"},
        {"<track instrument='bell'>C4\nD4\nH4</track>", ":4: error: \"H4\" is not a note"},
        {"<track instrument='bell'>@verse</track>", ":2: error: the pattern @verse"},
        {"<track instrument='bell'>C4 D4 E4 |</track>", ":2: error: the bar line"},
        {"<track instrument='bell'>.</track>", ":2: error: the track is silent"},
        {"<track instrument='bell'/>\n<track instrument='bell'>x x</track>", ":3: error: the track lasts 2"},
        {"<track><tone decay='0.01'/></track>", ":1: error: the sound peaks above"},
    };
    for (const auto& [secondLine, error] : cases) {
        EXPECT_FALSE(Run("<sound level='-18' loop='true'>\n" + secondLine + "</sound>")) << secondLine;
        EXPECT_TRUE(Errors().starts_with(m_folder / "sound.xml" + error)) << Errors();
        EXPECT_FALSE(Files::Exists(m_folder / "sound.wav"));
    }
}

// Players who hear the game from a phone hear nothing below 400 Hz.
TEST_F(Synth, TheGamesSoundsAreAlsoHeardOnAPhone) {
    const std::string folder = Zephrun::GameHost::FindGeneratedData();
    const std::string command =
        "find '" + folder + "/sounds' -type f | xargs '" + Tool() + "' --loudness >'" + m_folder / "table'";
    ASSERT_EQ(std::system(command.c_str()), 0);
    std::istringstream table(Files::ReadWhole(m_folder / "table").value());
    double mean, highest, meanOnPhone, highestOnPhone, peak;
    std::string clip;
    while (table >> mean >> highest >> meanOnPhone >> highestOnPhone >> peak >> clip)
        EXPECT_LT(highest - highestOnPhone, 5) << clip << " needs more sound above 400 Hz";
    EXPECT_NE(clip, "");
}

TEST(GeneratedSounds, NeitherClipNorClick) {
    const Path folder = Zephrun::GameHost::FindGeneratedData();
    int tunes = 0;
    for (const auto& entry : std::filesystem::recursive_directory_iterator(folder / "sounds")) {
        if (!entry.is_regular_file()) continue;
        const Path source = "data" / entry.path().lexically_relative(folder).replace_extension(".xml");
        SCOPED_TRACE(source);
        const Samples samples = ReadWav(entry.path());
        const auto [lowest, highest] = std::ranges::minmax(samples);
        EXPECT_LT(std::max(-lowest, highest), 0.51);

        const bool loops = platform::DataFile(source).Root().attribute("loop").as_bool();
        if (loops)
            EXPECT_FALSE(ClicksWhenRepeated(samples));
        else
            EXPECT_LT(std::abs(samples.front()) + std::abs(samples.back()), 0.001);

        if (source.parent_path().filename() != "music") continue;
        ++tunes;
        EXPECT_TRUE(loops);
        EXPECT_GE(samples.size() / sampleRate, 30);
    }
    EXPECT_GE(tunes, 6);
}

} // namespace
