#pragma once

#include "Element.h"

#include <map>

namespace synth {

// A step of a track, with the transposition of the patterns that it came from.
struct Step {
    Word Source;
    double Transpose;
};

using Patterns = std::map<std::string, std::vector<Step>>;

struct Timing {
    double Start; // all in seconds
    double StepLength;
    double BarLength;
    double SwingDelay;
    double StrumDelay;
};

struct Phrase {
    std::vector<Note> Notes;
    double Length = 0; // in seconds, with the rests at its end
};

// Replaces patterns and repeats by their steps.
std::vector<Step> ExpandPatterns(const std::vector<Word>& words, const Patterns& patterns);

Phrase ReadNotes(const std::vector<Step>& steps, const Timing& timing);

} // namespace synth
