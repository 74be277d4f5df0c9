// Measures string formatting, compared with the standard library.
#include "platform/text/Format.h"
#include "platform/text/Parse.h"

#include <benchmark/benchmark.h>

#include <iomanip>
#include <sstream>

namespace {

using namespace platform;

// Times several ways of turning numbers into text, setting the platform's own functions beside
// standard-library code for a similar job. Each loop advances its number before formatting it, so
// the input does not stay the same constant, and hands the result to DoNotOptimize so that the
// compiler cannot drop the work.
void CounterFormat(benchmark::State& state) {
    int metres = 123'456;
    for (auto _ : state) benchmark::DoNotOptimize(Format("{0}米", ++metres));
}
void CounterAppendFormat(benchmark::State& state) {
    int metres = 123'456;
    // The string lives outside the loop and clear() keeps its capacity, so its buffer is reused
    // from one iteration to the next.
    std::string text;
    for (auto _ : state) {
        const FormatArgument arguments[] = {++metres};
        text.clear();
        AppendFormat(text, "{0}米", arguments);
        benchmark::DoNotOptimize(text);
    }
}
void CounterToString(benchmark::State& state) {
    int metres = 123'456;
    for (auto _ : state) benchmark::DoNotOptimize(std::to_string(++metres) + "米");
}
BENCHMARK(CounterFormat);
BENCHMARK(CounterAppendFormat);
BENCHMARK(CounterToString);

void GroupedFormat(benchmark::State& state) {
    double score = 1'234'567.891;
    for (auto _ : state) benchmark::DoNotOptimize(ToText(score += 1, "n2"));
}
void GroupedStream(benchmark::State& state) {
    double score = 1'234'567.891;
    for (auto _ : state) {
        // A new stream for each number, so its construction and setting the two format flags
        // belong to the measured cost.
        std::ostringstream stream;
        stream << std::fixed << std::setprecision(2) << (score += 1);
        benchmark::DoNotOptimize(stream.str());
    }
}
BENCHMARK(GroupedFormat);
BENCHMARK(GroupedStream);

void ProfileFloatToText(benchmark::State& state) {
    float value = 0.1f;
    for (auto _ : state) benchmark::DoNotOptimize(ToText(value += 0.1f));
}
void ProfileFloatPrintf(benchmark::State& state) {
    float value = 0.1f;
    for (auto _ : state) {
        // Seven significant digits with sign, point and exponent, as in -1.234567E-38, take 13
        // characters, so the result is not cut off.
        char text[32];
        std::snprintf(text, sizeof(text), "%.7G", value += 0.1f);
        benchmark::DoNotOptimize(std::string(text));
    }
}
BENCHMARK(ProfileFloatToText);
BENCHMARK(ProfileFloatPrintf);

} // namespace
