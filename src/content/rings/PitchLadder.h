#pragma once

#include "core/Platform.h"

namespace Zephrun {

// Tunes the AudioSource of a pooled object each time it is spawned, one step higher than the previous one, so
// that a row of rings plays a rising scale. The scale starts again after its last step, and after a silence.
class PitchLadder : public Component {
    REFLECTED
protected:
    void OnPrepare() override;
    void OnEnable() override;

private:
    std::vector<float> m_semitones; // above the clip's own pitch, one for each step
    float m_resetTime = 0;          // the seconds without a spawn that count as a silence
};

} // namespace Zephrun
