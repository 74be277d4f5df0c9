/*
 * Turns the words of a score into timed notes in two stages. ExpandPatterns replaces references
 * and repetitions by plain steps, and ReadNotes then passes these in order to one NoteReader,
 * whose step count serves as the clock. Steps keep the word they came from, so that a mistake is
 * reported at its place.
 */
#include "Notation.h"

#include <cmath>

namespace synth {
namespace {

constexpr double accentGain = 3; // in dB
constexpr double softGain = -6;
constexpr double barTolerance = 0.001; // in seconds; allows a step such as 0.333333

// Removes a suffix such as "*4" from the text, and returns its number.
std::optional<double> TakeSuffix(Word& word, char mark, Range range) {
    const size_t position = word.Text.find(mark);
    if (position == std::string::npos) return std::nullopt;
    const double number = ParseNumber(word.Text.substr(position + 1), range, word.Place);
    word.Text.resize(position);
    return number;
}

std::vector<Step> StepsOf(Word word, const Patterns& patterns) {
    // A plain word is a single step without transposition. Suffixes such as "^2" are only taken
    // off references, so "C4^2" is later refused as a note.
    if (!word.Text.starts_with('@')) return {{word, 0}};
    const double transpose = TakeSuffix(word, '^', {-48, 48}).value_or(0);
    const auto pattern = patterns.find(word.Text.substr(1));
    if (pattern == patterns.end()) Fail(word.Place, "the pattern " + word.Text + " is not defined above");
    std::vector<Step> steps = pattern->second;
    // Added to what the step already has: a pattern that uses another at "^5" and is itself used
    // at "^7" plays it 12 semitones higher.
    for (Step& step : steps) step.Transpose += transpose;
    return steps;
}

// Returns semitones above A4.
int ParsePitch(std::string_view name, const std::string& place) {
    if (name == "x") return 0;
    // The index of a letter is its distance from C, with spaces for the raised notes: F is at 5
    // and A at 9.
    constexpr std::string_view letters = "C D EF G A B"; // each at its semitone
    const bool isSharp = name.size() == 3 && name[1] == '#';
    const bool isFlat = name.size() == 3 && name[1] == 'b';
    const bool isValid = (name.size() == 2 || isSharp || isFlat) && name[0] >= 'A' && name[0] <= 'G' &&
                         name.back() >= '0' && name.back() <= '8';
    if (!isValid) Fail(place, "\"" + std::string(name) + "\" is not a note, such as C4, F#5 or x");
    const int semitone = static_cast<int>(letters.find(name[0])) - static_cast<int>(letters.find('A'));
    // F#5 gives 12 + (5 - 9) + 1 = 9, and C4 gives -9.
    return (name.back() - '4') * 12 + semitone + isSharp - isFlat;
}

// Places the steps one after another. Bar lines take no time, and the notes of the latest part
// remain open to be lengthened by "-", even across steps.
class NoteReader {
public:
    explicit NoteReader(const Timing& timing) : m_timing(timing) {}

    void Read(const Step& step) {
        if (step.Source.Text == "|") return CheckBarLine(step.Source.Place);
        const double start = TimeOf(m_stepCount);
        // The length is the distance to the next step's start, so swing lengthens even steps and
        // shortens odd ones: steps of 0.25 s with a delay of 0.05 s last 0.3 and 0.2 s.
        const double length = TimeOf(++m_stepCount) - start;
        const std::vector<std::string_view> parts = Split(step.Source.Text, ",");
        if (parts.empty()) Fail(step.Source.Place, "the step has no notes");
        for (size_t i = 0; i < parts.size(); ++i)
            ReadPart(parts[i], step, start + length * i / parts.size(), length / parts.size());
    }

    Phrase Result() const { return {m_notes, m_stepCount * m_timing.StepLength}; }

private:
    double TimeOf(int step) const {
        return m_timing.Start + step * m_timing.StepLength + step % 2 * m_timing.SwingDelay;
    }

    void CheckBarLine(const std::string& place) const {
        // The remainder is the signed distance to the nearest bar line. With steps of 0.25 s and
        // bars of 2 s, 9 steps give 0.25, one step late, and 7 give -0.25, one step early.
        const double excess = std::remainder(m_stepCount * m_timing.StepLength, m_timing.BarLength);
        if (std::abs(excess) < barTolerance) return;
        Fail(place, "the bar line is " + std::to_string(std::lround(std::abs(excess) / m_timing.StepLength)) +
                        " steps too " + (excess > 0 ? "late" : "early"));
    }

    void ReadPart(std::string_view part, const Step& step, double start, double length) {
        if (part == "-") {
            // Lengthens every note of a chord. After a rest or at the very start there is none to
            // hold, so the silence goes on.
            for (size_t i = m_firstHeld; i < m_notes.size(); ++i) m_notes[i].Length += length;
            return;
        }
        // Set before the check for a rest, so that a "-" after "." does not lengthen the notes
        // before the rest.
        m_firstHeld = m_notes.size();
        if (part == ".") return;
        const double gain = part.ends_with('!') ? accentGain : part.ends_with('?') ? softGain : 0;
        if (gain != 0) part.remove_suffix(1);
        for (const std::string_view name : Split(part, "+")) {
            const size_t slash = name.find('/');
            const bool slides = slash != std::string_view::npos;
            const double pitch = ParsePitch(slides ? name.substr(slash + 1) : name, step.Source.Place);
            // "C4/E4" has the pitch of E4 and a slide of -9 - (-5) = -4. Without a slash both
            // names are the same and the slide is 0. Transposing moves both ends equally, so it is
            // left out here.
            const double slide = ParsePitch(name.substr(0, slash), step.Source.Place) - pitch;
            m_notes.push_back({start, length, pitch + step.Transpose, slide, gain});
            // Notes joined by "+" start one after another, like a strummed chord, and keep their
            // full length.
            start += m_timing.StrumDelay;
        }
    }

    Timing m_timing;
    int m_stepCount = 0;
    std::vector<Note> m_notes;
    size_t m_firstHeld = 0; // "-" lengthens the notes from this index on
};

} // namespace

std::vector<Step> ExpandPatterns(const std::vector<Word>& words, const Patterns& patterns) {
    std::vector<Step> expanded;
    for (Word word : words) {
        // The repetition comes off before StepsOf looks for "^", so "@a^5*4" is valid, while
        // "@a*4^5" fails because "4^5" is not a number.
        const double count = TakeSuffix(word, '*', {1, 1024}).value_or(1);
        const std::vector<Step> steps = StepsOf(word, patterns);
        for (int i = 0; i < count; ++i) expanded.insert(expanded.end(), steps.begin(), steps.end());
    }
    return expanded;
}

Phrase ReadNotes(const std::vector<Step>& steps, const Timing& timing) {
    NoteReader reader(timing);
    for (const Step& step : steps) reader.Read(step);
    return reader.Result();
}

} // namespace synth
