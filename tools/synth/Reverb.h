#pragma once

#include "Signal.h"

namespace synth {

// Returns only the reverberation of `dry`, which falls by 60 dB in `decayTime` seconds.
Signal Reverberate(const Signal& dry, double decayTime);

} // namespace synth
