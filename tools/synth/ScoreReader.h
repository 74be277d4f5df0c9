#pragma once

#include "Notation.h"

namespace synth {

// Reads the files that Score.h describes. Every mistake throws an error with file and line.
class ScoreReader {
public:
    // Makes the library's instruments and patterns available to the files that are read later.
    void ReadLibrary(const std::string& path);
    Score ReadSound(const std::string& path);

private:
    void Define(Element& element);
    Instrument InstrumentOf(Element& track) const;
    Phrase PhraseOf(Element& track, double beatLength, double barLength) const;

    std::map<std::string, Instrument> m_instruments;
    Patterns m_patterns;
};

} // namespace synth
