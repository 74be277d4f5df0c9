// The cost of the whole game, played as a player would. Nothing is drawn.
#include "tests/GameDriver.h"
#include "ui/pages/PageIdentifiers.h"
#include "ui/stacks/MenuSystem.h"

#include <benchmark/benchmark.h>

namespace {

void FailOnErrors(benchmark::State& state, GameDriver& game) {
    const std::vector<std::string> errors = game.TakeErrors();
    if (!errors.empty()) state.SkipWithError(errors.front().c_str());
}

// Includes the frames of the seven seconds that the boot screen stays.
void RestartToFirstPage(benchmark::State& state) {
    GameDriver game;
    game.Start();
    for (auto _ : state) game.Restart();
    FailOnErrors(state, game);
}
BENCHMARK(RestartToFirstPage)->Unit(benchmark::kMillisecond);

void FrameOnTheLandingPage(benchmark::State& state) {
    GameDriver game;
    game.Start();
    game.Tap("start");
    game.WaitForPages();
    for (auto _ : state) game.RunFrame();
    FailOnErrors(state, game);
}
BENCHMARK(FrameOnTheLandingPage)->Unit(benchmark::kMicrosecond);

// The frames in which the page is loaded, created and first shown.
void TimeToOpenTheLandingPage(benchmark::State& state) {
    using namespace Zephrun;
    GameDriver game;
    game.Start();
    MenuSystem& menus = *MenuSystem::Instance();
    for (auto _ : state) {
        state.PauseTiming();
        menus.CloseAllPages();
        game.RunUntil([&] { return menus.Empty(); });
        state.ResumeTiming();
        menus.MoveToPage(MenuPageIdentifier::landing);
        while (!menus.CurrentPage()) game.RunFrame();
        game.RunFrame();
    }
    FailOnErrors(state, game);
}
BENCHMARK(TimeToOpenTheLandingPage)->Unit(benchmark::kMillisecond);

} // namespace
