// Draws a death, the revive page and the revive. The run stands still meanwhile, but no frame may stutter.
#include "bench/app/DrawnGame.h"
#include "platform/window/Offscreen.h"
#include "runner/character/Team.h"

#include <benchmark/benchmark.h>

namespace {

using namespace Zephrun;

// Reports the longest frame of each part, in milliseconds of the main thread.
void ReviveOffer(benchmark::State& state) {
    using enum MainTrackMovementController::State;
    const Offscreen screen(DrawnGame::PictureSize);
    DrawnGame game(nullptr);
    game.SetRoad(R"(<segment name="A-1"/>)");
    game.Start();
    game.SetPremiumRings(30);
    game.SetReviveChoice(GameDriver::ReviveChoice::Leave);
    game.StartRun();
    game.IsDrawing = true;
    game.RunFor(1);
    const auto record = [&](const char* part) {
        double& longest = state.counters[part].value;
        longest = std::max(longest, std::ranges::max(game.MainThreadSeconds) * 1e3);
        game.ResetTimes();
    };
    for (auto _ : state) {
        MainTrackMovementController& movement = Team::RunningCharacter()->MainTrackMovementController();
        game.ResetTimes();
        game.RunFor(4);
        record("running");
        movement.ForceDeath();
        game.RunUntil([&] { return movement.CurrentState() == DecideResurrection; });
        record("dying");
        game.RunUntil([&] { return game.IsVisible("cancelRevive"); });
        record("page opens");
        game.Tap("Button_ringrevive");
        game.RunUntil([&] { return movement.CurrentState() == Running; });
        record("revive");
        game.RunFor(4);
        record("countdown");
    }
}
BENCHMARK(ReviveOffer)->Iterations(3)->Unit(benchmark::kSecond);

} // namespace
