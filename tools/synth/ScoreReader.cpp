/*
 * Turns the XML of libraries and sounds into instruments, patterns and a Score, and checks numbers
 * against a range as it reads them. Definitions from both kinds of file go through Define into the
 * same two maps, which live as long as the reader, so libraries must be read before the sound that
 * uses them. A track gets its own copy of its layers, and its notes with beats already converted
 * to seconds. For each element, RejectOtherAttributes has to follow the last read of an attribute.
 */
#include "ScoreReader.h"

#include <cmath>
#include <numbers>

namespace synth {
namespace {

constexpr Range decibels{-80, 40};
constexpr Range share{0, 1};
constexpr Range seconds{0, 60};
// Starts above zero because Voice divides by the attack, decay and release.
constexpr Range duration{0.0005, 60};
// Starts above zero, so that steps and bars have a length. The start of a track may be 0 and uses
// only the upper limit.
constexpr Range beats{0.001, 1000};
constexpr Range semitones{-96, 96};
// Starts above zero because ExponentialAt divides by these values and raises their ratio to a
// power.
constexpr Range frequencies{0.1, 15000};
constexpr Range modulationRates{0, 200};

// This limits how bright a low note can be: at 100 Hz, the highest harmonic lies at 4000 Hz.
constexpr int waveHarmonics = 40;
// Lengths are sums of floating-point steps, so equal tracks can differ slightly. The tolerance is
// 32 samples.
constexpr double loopTolerance = 0.001; // in seconds

// The amplitude of one harmonic, counted from 1. For a string, the division by the sine of pi *
// pluck makes the first harmonic 1 wherever it is plucked; a pluck of 0.2 silences harmonics 5,
// 10, 15 and so on.
double HarmonicOf(const std::string& wave, int number, double pluck, const std::string& place) {
    using std::numbers::pi;
    if (wave == "saw") return 1.0 / number;
    if (wave == "square") return number % 2 ? 1.0 / number : 0;
    // The sine gives 1, 0, -1, 0 in turn, so the harmonics are 1, 0, -1/9, 0, 1/25 and so on.
    if (wave == "triangle") return std::sin(number * pi / 2) / (number * number);
    // The harmonics that have a node where the string is plucked are missing.
    if (wave == "string") return std::sin(number * pi * pluck) / std::sin(pi * pluck) / std::pow(number, 1.5);
    Fail(place, "the wave \"" + wave + "\" is not sine, triangle, square, saw or string");
}

std::vector<double> ReadHarmonics(Element& tone) {
    const std::string place = tone.Place();
    std::vector<double> harmonics;
    // With a list, neither the wave nor the pluck is read, which leaves them to
    // RejectOtherAttributes.
    if (const std::optional<std::string> list = tone.Text("harmonics")) {
        for (const std::string_view amplitude : Split(*list, " "))
            harmonics.push_back(ParseNumber(amplitude, {-10, 10}, place));
        if (harmonics.empty()) Fail(place, "the list of harmonics is empty");
        return harmonics;
    }
    const std::string wave = tone.Text("wave").value_or("sine");
    if (wave == "sine") return {1};
    // The lower limit keeps HarmonicOf from dividing by zero. A share above 0.5 would only mirror
    // one below it.
    const double pluck = tone.Number("pluck", {0.01, 0.5}).value_or(0.2);
    for (int number = 1; number <= waveHarmonics; ++number)
        harmonics.push_back(HarmonicOf(wave, number, pluck, place));
    return harmonics;
}

Layer ReadLayer(Element& element) {
    const bool isTone = element.Name() == "tone";
    if (!isTone && element.Name() != "noise")
        Fail(element.Place(), "<" + element.Name() + "> is not a layer; use <tone> or <noise>");
    // The filters and Hertz have no default, because Voice takes an unset envelope to mean no
    // filter, or the pitch of the note. Decay and Release stay optional too, since the end of a
    // layer depends on which of them are given.
    const Layer layer{
        .Harmonics = isTone ? ReadHarmonics(element) : std::vector<double>(),
        .Damping = isTone ? element.Number("damping", {0, 10000}).value_or(0) : 0,
        .Gain = element.Number("gain", decibels).value_or(0),
        .Delay = element.Number("delay", seconds).value_or(0),
        .Attack = element.Number("attack", duration).value_or(0.002),
        .Decay = element.Number("decay", duration),
        .Release = element.Number("release", duration),
        .Volume = element.Curve("volume", {0, 10}, 1),
        .Tremolo = element.Curve("tremolo", share, 0),
        .TremoloRate = element.Curve("tremoloRate", modulationRates, 6),
        .Lowpass = element.Curve("lowpass", frequencies),
        .Highpass = element.Curve("highpass", frequencies),
        .Bandpass = element.Curve("bandpass", frequencies),
        .Resonance = element.Number("resonance", {0.1, 100}).value_or(0.707),
        .FiltersFollowPitch = element.Flag("follow"),
        .Ratio = element.Number("ratio", {0.01, 100}).value_or(1),
        .Hertz = element.Curve("hertz", frequencies),
        .Bend = element.Curve("bend", semitones, 0),
        .Vibrato = element.Curve("vibrato", semitones, 0),
        .VibratoRate = element.Curve("vibratoRate", modulationRates, 5.5),
    };
    element.RejectOtherAttributes();
    return layer;
}

Instrument ReadLayers(const Element& parent) {
    Instrument layers;
    for (Element& child : parent.Children()) layers.push_back(ReadLayer(child));
    if (layers.empty()) Fail(parent.Place(), "<" + parent.Name() + "> has no <tone> or <noise>");
    return layers;
}

// The first track sets the length and then passes the comparison with itself; later tracks must
// match it.
void SetLoopLength(Score& score, double length, const std::string& place) {
    if (!score.LoopLength) score.LoopLength = length;
    if (std::abs(length - *score.LoopLength) < loopTolerance) return;
    Fail(place, "the track lasts " + std::to_string(length) + " s, but the loop's first track lasts " +
                    std::to_string(*score.LoopLength) + " s");
}

} // namespace

void ScoreReader::ReadLibrary(const std::string& path) {
    const Element library = Element::Load(path, "library");
    library.RejectOtherAttributes();
    for (Element& child : library.Children()) Define(child);
}

Score ScoreReader::ReadSound(const std::string& path) {
    Element sound = Element::Load(path, "sound");
    const std::optional<double> level = sound.Number("level", {-60, 0});
    if (!level) Fail(sound.Place(), "<sound> needs a level");
    Score score{.Place = sound.Place(), .Level = *level, .Room = sound.Number("room", {0.1, 10}).value_or(1)};
    // At a tempo of 120, a beat lasts 60 / 120 = 0.5 s, and a bar of 4 beats lasts 2 s.
    const double beatLength = 60 / sound.Number("tempo", {10, 1000}).value_or(60);
    const double barLength = beatLength * sound.Number("bar", beats).value_or(4);
    const double reverb = sound.Number("reverb", share).value_or(0);
    const bool loops = sound.Flag("loop");
    sound.RejectOtherAttributes();

    // Children are handled in the order of the file, so a track finds only the definitions above
    // it and those of the libraries.
    for (Element& child : sound.Children()) {
        if (child.Name() != "track") {
            Define(child);
            continue;
        }
        const Phrase phrase = PhraseOf(child, beatLength, barLength);
        if (loops) SetLoopLength(score, phrase.Length, child.Place());
        score.Tracks.push_back({.Place = child.Place(),
                                .Layers = InstrumentOf(child),
                                .Notes = phrase.Notes,
                                .Level = child.Number("level", decibels).value_or(0),
                                .Reverb = child.Number("reverb", share).value_or(reverb)});
        // PhraseOf and InstrumentOf read attributes of the track as well, so this must come after
        // both.
        child.RejectOtherAttributes();
    }
    if (score.Tracks.empty()) Fail(score.Place, "<sound> has no <track>");
    return score;
}

void ScoreReader::Define(Element& element) {
    const bool isPattern = element.Name() == "pattern";
    if (!isPattern && element.Name() != "instrument")
        Fail(element.Place(), "<" + element.Name() + "> is not allowed here");
    const std::optional<std::string> name = element.Text("name");
    if (!name) Fail(element.Place(), "<" + element.Name() + "> needs a name");
    element.RejectOtherAttributes();
    // The pattern is expanded before emplace inserts it, so it cannot contain itself. emplace
    // keeps an existing entry and reports false, so a sound cannot redefine a name from a library.
    // Patterns and instruments have separate maps, and one of each may share a name.
    const bool isNew = isPattern
                           ? m_patterns.emplace(*name, ExpandPatterns(element.Words(), m_patterns)).second
                           : m_instruments.emplace(*name, ReadLayers(element)).second;
    if (!isNew) Fail(element.Place(), "the " + element.Name() + " \"" + *name + "\" is already defined");
}

Instrument ScoreReader::InstrumentOf(Element& track) const {
    const std::optional<std::string> name = track.Text("instrument");
    if (!name) return ReadLayers(track);
    // Layers next to an instrument would otherwise be ignored without a word.
    if (!track.Children().empty()) Fail(track.Place(), "a track has an instrument or layers, not both");
    const auto found = m_instruments.find(*name);
    if (found == m_instruments.end())
        Fail(track.Place(), "the instrument \"" + *name + "\" is not defined above");
    return found->second;
}

Phrase ScoreReader::PhraseOf(Element& track, double beatLength, double barLength) const {
    // With a tempo of 120 and a step of 0.25, a step lasts 0.125 s, and a swing of 0.5 delays
    // every second one by 0.0625 s. The strum is in seconds already and does not follow the tempo.
    const double stepLength = beatLength * track.Number("step", beats).value_or(1);
    const Timing timing{.Start = beatLength * track.Number("at", {0, beats.Highest}).value_or(0),
                        .StepLength = stepLength,
                        .BarLength = barLength,
                        .SwingDelay = stepLength * track.Number("swing", {0, 0.5}).value_or(0),
                        .StrumDelay = track.Number("strum", seconds).value_or(0)};
    std::vector<Word> words = track.Words();
    // A track without text still plays once, for instance a single burst of noise.
    if (words.empty()) words.push_back({"x", track.Place()});
    Phrase phrase = ReadNotes(ExpandPatterns(words, m_patterns), timing);
    const double transpose = track.Number("transpose", semitones).value_or(0);
    // Shifts the whole track, on top of any transposition that the steps carry from their
    // patterns.
    for (Note& note : phrase.Notes) note.Pitch += transpose;
    return phrase;
}

} // namespace synth
