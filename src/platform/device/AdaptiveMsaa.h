#pragma once

namespace platform {

// Turns anti-aliasing off if a run is too slow with it. Without a graphics card, it takes half of the time of
// a frame. Other programs can slow down a run too, so a later run tries it again.
class AdaptiveMsaa {
public:
    bool IsOn() const { return m_runsUntilRetry == 0; }

    void StartRun();
    // Takes the time from one frame of a run to the next, and the time that it should have taken.
    void AddFrame(double seconds, double expectedSeconds);

private:
    double m_lostSeconds = 0;
    int m_runsUntilRetry = 0;
    int m_nextWait = 1; // in runs
};

} // namespace platform
