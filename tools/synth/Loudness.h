#pragma once

#include "Signal.h"

namespace synth {

// Loudness as the ear judges it, in LUFS (ITU-R BS.1770) of a mono signal. Two loudspeakers that both play
// the signal are 3 dB louder.

// The mean, without the pauses.
double MeanLoudness(const Signal& signal);
// That of the loudest 100 ms.
double HighestLoudness(const Signal& signal);

// Returns what a phone's loudspeaker leaves of the signal.
Signal PlayOnPhone(const Signal& signal);

} // namespace synth
