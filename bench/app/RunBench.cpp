// The cost of one frame of a run: logic, physics, animation and the interface's draw list. Nothing is drawn.
#include "platform/interface/CanvasPainter.h"
#include "platform/objects/Time.h"
#include "runner/character/Team.h"
#include "shell/flow/GameFlow.h"
#include "tests/AllocationCount.h"
#include "tests/Autopilot.h"
#include "tests/EventFixtures.h"

#include <benchmark/benchmark.h>

#include <algorithm>
#include <chrono>
#include <thread>

namespace {

// Measures its own frames, and so leaves out the time that the autopilot spends thinking.
class TimedGame : public GameDriver {
public:
    struct Frame {
        double Seconds;
        int Allocations;
        bool HasNewText;
        bool IsInSwap; // the zone and the characters are loaded then
    };

    void RunFrame() override {
        const AllocationCount allocations;
        const auto start = std::chrono::steady_clock::now();
        GameDriver::RunFrame();
        benchmark::DoNotOptimize(&m_painter.Paint());
        const std::chrono::duration<double> time = std::chrono::steady_clock::now() - start;
        const int allocated = allocations.SinceStart();
        const std::string text = ScreenText();
        const Zephrun::Team* team = Zephrun::Team::Instance();
        Frames.push_back({time.count(), allocated, std::exchange(m_text, text) != text,
                          team && team->TeamSwapState() != Zephrun::Team::SwapState::None});
    }

    std::vector<Frame> Frames;

private:
    platform::CanvasPainter m_painter;
    std::string m_text;
};

// The first argument is the number of seconds that the run goes on before it is measured for five minutes.
// Without any, the pools are still growing.
void FrameOfARun(benchmark::State& state) {
    TimedGame game;
    game.Start();
    game.SetFullTeam();
    if (state.range(1))
        game.StartEventRun(MakeEventWith("boss", "vorbek"));
    else
        game.StartRun();
    // The game's time runs much faster here than the clock of the workers, which still rasterise the HUD.
    std::this_thread::sleep_for(std::chrono::seconds(2));
    Autopilot autopilot(game);
    autopilot.PlayFor(static_cast<double>(state.range(0)));
    game.Frames.clear();
    for (auto _ : state) autopilot.PlayFor(300);
    if (!Zephrun::GameFlow::RunInProgress()) return state.SkipWithError("The run ended early");

    std::vector<TimedGame::Frame>& frames = game.Frames;
    std::ranges::sort(frames, {}, &TimedGame::Frame::Seconds);
    state.SetIterationTime(frames[frames.size() / 2].Seconds);
    state.counters["p99_us"] = frames[frames.size() * 99 / 100].Seconds * 1e6;
    state.counters["worst_us"] = frames.back().Seconds * 1e6;
    state.counters["frames"] = static_cast<double>(frames.size());
    state.counters["allocating"] = static_cast<double>(
        std::ranges::count_if(frames, [](const auto& frame) { return frame.Allocations > 0; }));
    state.counters["allocating_quiet"] =
        static_cast<double>(std::ranges::count_if(frames, [](const auto& frame) {
            return frame.Allocations > 0 && !frame.HasNewText && !frame.IsInSwap;
        }));
}
// The time column shows the median frame. A quiet frame has no new text and is not part of a team swap.
BENCHMARK(FrameOfARun)
    ->ArgNames({"after", "boss"})
    ->Args({0, 0})
    ->Args({600, 0})
    ->Args({600, 1})
    ->Iterations(1)
    ->UseManualTime()
    ->Unit(benchmark::kMicrosecond);

} // namespace
