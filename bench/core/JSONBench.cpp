// Reads and writes 1 MB of JSON with pooled nodes, compared with nlohmann::json.
#include "core/json/JSONSerializer.h"

#include <benchmark/benchmark.h>
#include <nlohmann/json.hpp>

namespace {

using namespace Zephrun;

// JSON that is typical for the game: events with a few members each.
const std::string& Megabyte() {
    // Built on the first call and then kept, so that all four benchmarks work on the same text.
    static const std::string text = [] {
        std::string events = "[";
        // The size is checked before an event is added, so the text ends up longer than the limit
        // by less than one event and the closing characters.
        for (int i = 0; events.size() < 1'000'000; ++i) {
            const std::string number = std::to_string(i);
            // The number makes three values unique. For 17 they are "17-7a31-4b1e", "117" and
            // 170000000017, and the last no longer fits into 32 bits.
            events += R"({"eventName":"run_start", "eventDetail":{"race_id":")" + number +
                      R"(-7a31-4b1e", "run_mode":"FreeRun", "first":true}, "session":{"account_id":"1)" +
                      number + R"(", "evtm":1700000000)" + number +
                      R"(, "player_level":12, "score":1.25}}, )";
        }
        // Each event ends with a comma, which JSON does not allow before the bracket. The 0 is a
        // last element that makes the list valid.
        return events + "0]";
    }();
    return text;
}

void ReadPooledNodes(benchmark::State& state) {
    for (auto _ : state) benchmark::DoNotOptimize(JSONSerializer::Decode(Megabyte()));
}
BENCHMARK(ReadPooledNodes)->Unit(benchmark::kMillisecond);

void ReadNlohmann(benchmark::State& state) {
    // The result is a temporary, so the time includes destroying the tree.
    for (auto _ : state) benchmark::DoNotOptimize(nlohmann::json::parse(Megabyte()));
}
BENCHMARK(ReadNlohmann)->Unit(benchmark::kMillisecond);

void WritePooledNodes(benchmark::State& state) {
    // Parsed once before the loop, so that only writing is measured.
    const JSONPtr<IJsonObject> nodes = JSONSerializer::Decode(Megabyte());
    for (auto _ : state) benchmark::DoNotOptimize(JSONSerializer::Encode(*nodes));
}
BENCHMARK(WritePooledNodes)->Unit(benchmark::kMillisecond);

void WriteNlohmann(benchmark::State& state) {
    const nlohmann::json nodes = nlohmann::json::parse(Megabyte());
    for (auto _ : state) benchmark::DoNotOptimize(nodes.dump());
}
BENCHMARK(WriteNlohmann)->Unit(benchmark::kMillisecond);

} // namespace
