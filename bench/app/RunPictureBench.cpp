// Plays and draws a busy run at 720 x 1280: a team of three with three companions dashes through enemies and
// obstacles with every power-up on. The variant with a window includes the buffer swap, and needs a display
// that is higher than the window: xvfb-run -s "-screen 0 1280x1400x24".
#include "bench/app/DrawnGame.h"
#include "content/abilities/Magnetizer.h"
#include "content/scoring/Dashing.h"
#include "platform/Errors.h"
#include "platform/window/Offscreen.h"
#include "platform/window/Window.h"
#include "runner/character/Character.h"
#include "runner/character/Team.h"
#include "shell/flow/GameFlow.h"
#include "tests/Autopilot.h"
#include "tests/EventFixtures.h"

#include <benchmark/benchmark.h>

#include <algorithm>
#include <numeric>

namespace {

using namespace Zephrun;

void PlayBusily(Autopilot& autopilot, int seconds) {
    for (; seconds > 0 && GameFlow::RunInProgress(); --seconds) {
        Character& runner = *Team::RunningCharacter();
        if (!runner.IsInShieldMode()) runner.SetShieldMode(true);
        if (!runner.IsInMagnetMode()) runner.SetMagnetMode(true, MagneticObject::Rings);
        if (!runner.IsInScoreDoublerMode()) runner.SetScoreDoublerMode(true);
        if (!Dashing::IsDashing()) Dashing::Instance()->RequestInstantDash();
        autopilot.PlayFor(1);
    }
}

void MeasureBusyRun(benchmark::State& state, Window* window, bool hasBoss = false) {
    DrawnGame game(window);
    game.Start();
    game.SetFullTeam();
    game.SetJunctionInterval(1000); // ZoneChangeBench measures the tunnels
    if (hasBoss)
        game.StartEventRun(MakeEventWith("boss", "vorbek"));
    else
        game.StartRun();
    Autopilot autopilot(game);
    autopilot.PlayFor(60); // the first sections are almost empty
    game.IsDrawing = true;
    game.Samples = static_cast<int>(state.range(1));
    PlayBusily(autopilot, 3); // compiles the shaders
    const auto track = static_cast<Track::Type>(state.range(0));
    game.IsDrawing = false;
    autopilot.PlayUntil([&] { return Team::RunningCharacter()->CurrentTrack()->TrackType() == track; }, 600);
    game.IsDrawing = true;
    game.RunFrame(); // uploads the meshes that a player has seen by now
    game.ResetTimes();
    for (auto _ : state) PlayBusily(autopilot, track == Track::Type::Main ? 15 : 5);
    state.SetLabel(std::string(EnumName(track)));
    if (!GameFlow::RunInProgress()) return state.SkipWithError("The run ended early");

    std::vector<double>& frames = game.FrameSeconds;
    std::ranges::sort(frames);
    const auto count = static_cast<double>(frames.size());
    state.SetIterationTime(frames[frames.size() / 2]);
    state.counters["fps"] = count / std::reduce(frames.begin(), frames.end());
    state.counters["p99_ms"] = frames[frames.size() * 99 / 100] * 1e3;
    state.counters["main_cpu_ms"] =
        std::reduce(game.MainThreadSeconds.begin(), game.MainThreadSeconds.end()) / count * 1e3;
    state.counters["all_cpu_ms"] = game.AllThreadsSeconds / count * 1e3;
}

void BusyRunOffscreen(benchmark::State& state) {
    const Offscreen screen(DrawnGame::PictureSize);
    MeasureBusyRun(state, nullptr);
}

void BusyRunWithBoss(benchmark::State& state) {
    const Offscreen screen(DrawnGame::PictureSize);
    MeasureBusyRun(state, nullptr, true);
}

void BusyRunInWindow(benchmark::State& state) {
    std::optional<Window> window;
    try {
        window.emplace("Busy run", DrawnGame::PictureSize);
    } catch (const Error& error) {
        return state.SkipWithError(error.what());
    }
    if (window->Size() != DrawnGame::PictureSize)
        return state.SkipWithError("The display is too small for the window");
    MeasureBusyRun(state, &*window);
}

// The arguments are the Track::Type on which the runner starts, and the samples per pixel: 4, or 1 as on a
// machine that is too slow for more. The time column shows the median frame. The CPU counters are per frame.
void Configure(benchmark::internal::Benchmark* busyRun) {
    busyRun->ArgNames({"track", "samples"})->Iterations(1)->UseManualTime()->Unit(benchmark::kMillisecond);
}
BENCHMARK(BusyRunOffscreen)->ArgsProduct({{0, 1, 2}, {4, 1}})->Apply(Configure);
BENCHMARK(BusyRunWithBoss)->ArgsProduct({{0}, {4, 1}})->Apply(Configure);
BENCHMARK(BusyRunInWindow)->ArgsProduct({{0, 1, 2}, {4, 1}})->Apply(Configure);

} // namespace
