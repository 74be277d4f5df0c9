#pragma once

#include "Score.h"
#include "Signal.h"

namespace synth {

// Returns one note of an instrument, from its start until its last layer ends. The note's start and gain
// are left to the caller. The same arguments always give the same samples.
Signal PlayNote(const Instrument& instrument, const Note& note);

} // namespace synth
