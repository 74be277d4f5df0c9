// Measures the time from program start to the first frame in the window. It needs a display that does not
// reset when a client exits: xvfb-run -s "-screen 0 720x1280x24 -noreset".
#include "tests/TestFolder.h"

#include <benchmark/benchmark.h>

#include <chrono>
#include <csignal>
#include <cstdio>
#include <filesystem>

namespace {

void TimeToFirstFrame(benchmark::State& state) {
    const TestFolder home;
    setenv("XDG_DATA_HOME", home.Path().c_str(), true);
    setenv("GAME", (std::filesystem::canonical("/proc/self/exe").parent_path() / "../zephrun").c_str(), true);
    for (auto _ : state) {
        const auto start = std::chrono::steady_clock::now();
        FILE* const game = popen("echo $$; exec \"$GAME\"", "r");
        int process = 0;
        char line[64] = "";
        const bool stands = std::fscanf(game, "%d %63[^\n]", &process, line) == 2;
        state.SetIterationTime(
            std::chrono::duration<double>(std::chrono::steady_clock::now() - start).count());
        if (stands) kill(process, SIGTERM);
        pclose(game);
        if (std::string_view(line) != "first picture") {
            state.SkipWithError("the game showed no picture");
            break;
        }
    }
}
BENCHMARK(TimeToFirstFrame)->UseManualTime()->Iterations(10)->Unit(benchmark::kMillisecond);

} // namespace
