#pragma once

#include <cstdint>
#include <deque>
#include <string>

namespace platform {

// The game's random number generator. Tests can seed it or queue its results.
class Random {
public:
    // Both bounds are inclusive.
    static float Range(float low, float high);
    // `high` is exclusive. Returns `low` if the range is empty.
    static int Range(int low, int high);
    static float Fraction() { return Range(0.0f, 1.0f); }
    // "xxxxxxxx-xxxx-4xxx-yxxx-xxxxxxxxxxxx"
    static std::string Guid();

    // For tests: queues the next results, each as a fraction (0 to 1) of the requested range.
    static void Queue(std::initializer_list<float> fractions);
    static void Seed(std::uint64_t seed);

private:
    static double Draw();
};

} // namespace platform
