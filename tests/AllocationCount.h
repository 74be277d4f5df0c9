#pragma once

// Counts this thread's heap allocations, so that a test can check that a quiet frame makes none.
// Other threads may still be rasterising pictures or opening the sound device.
class AllocationCount {
public:
    AllocationCount() { Restart(); }

    void Restart() { m_start = Total(); }
    int SinceStart() const { return static_cast<int>(Total() - m_start); }

private:
    static long Total();

    long m_start = 0;
};
