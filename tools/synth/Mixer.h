#pragma once

#include "Score.h"
#include "Signal.h"

namespace synth {

// Plays all tracks and returns the finished sound at its level. Throws if a track is silent or the sound
// peaks too high.
Signal Mix(const Score& score);

} // namespace synth
