// The XP ladder: opening it, idling, scrolling through it, and the animation that fills it. Nothing is drawn.
#include "platform/interface/CanvasPainter.h"
#include "platform/interface/ScrollView.h"
#include "profile/PlayerStateWriter.h"
#include "profile/ladder/ProgressLadderManager.h"
#include "tests/AllocationCount.h"
#include "tests/GameDriver.h"
#include "ui/stacks/MenuSystem.h"

#include <benchmark/benchmark.h>

namespace {

using namespace Zephrun;

class LadderGame : public GameDriver {
public:
    // The player stands at the start of the longest level, with this much XP that the page has not shown yet.
    explicit LadderGame(int newXp) {
        Start();
        Tap("start");
        WaitForPages();
        const int xp = ProgressLadderManager::GetXpForLevel(ProgressLadderManager::GetMaxXpLevel() - 2);
        PlayerStateWriter writer("Climbing the ladder");
        writer.PlayerState.SetXP(xp + newXp);
        writer.PlayerState.SetProgressLadderAnimatedXPAmount(xp);
        writer.Dispose();
        MenuSystem::Instance()->MoveToPage(MenuPageIdentifier::progressLadder);
        WaitForPages();
    }
    void Frame() {
        RunFrame();
        benchmark::DoNotOptimize(&m_painter.Paint());
    }

private:
    platform::CanvasPainter m_painter;
};

void Measure(benchmark::State& state, const std::function<void()>& frame) {
    int allocations = 0;
    for (auto _ : state) {
        const AllocationCount count;
        frame();
        allocations += count.SinceStart();
    }
    state.counters["allocations"] = benchmark::Counter(allocations, benchmark::Counter::kAvgIterations);
}

// The argument is the distance per frame in units; at 0 the page is idle.
void FrameOfLadder(benchmark::State& state) {
    LadderGame game(0);
    auto& view = *Scenes::FindObject("ladder")->Get<platform::ScrollView>();
    const double distance = static_cast<double>(state.range(0)) / view.Range().y;
    double position = view.Position().y;
    const auto frame = [&] {
        position += distance;
        if (distance > 0) view.SetPosition({0, std::abs(1 - std::fmod(position, 2))});
        game.Frame();
    };
    for (int i = 0; i < 1200; ++i) frame();
    Measure(state, frame);
}
BENCHMARK(FrameOfLadder)->Arg(0)->Arg(20)->Unit(benchmark::kMicrosecond);

// The bar starts to grow after a second and takes almost another one.
void FrameOfFillingLadder(benchmark::State& state) {
    LadderGame game(1000);
    for (int i = 0; i < 60; ++i) game.Frame();
    Measure(state, [&] { game.Frame(); });
}
BENCHMARK(FrameOfFillingLadder)->Unit(benchmark::kMicrosecond)->Iterations(30);

} // namespace
