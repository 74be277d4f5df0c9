#pragma once

#include <cstdint>
#include <deque>
#include <string>

namespace platform {

// The one source of chance.
class Random {
public:
    // Both ends may come.
    static float Range(float low, float high);
    // The upper end never comes; equal ends give the lower one.
    static int Range(int low, int high);
    static float Fraction() { return Range(0.0f, 1.0f); }
    // "xxxxxxxx-xxxx-4xxx-yxxx-xxxxxxxxxxxx"
    static std::string Guid();

    // For tests: the next draws, each a fraction of its range in 0..1.
    static void Queue(std::initializer_list<float> fractions);
    static void Seed(std::uint64_t seed);

private:
    static double Draw();
};

} // namespace platform
