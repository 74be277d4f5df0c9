// Renders a full 720 x 1280 frame of a zone's road with the available graphics driver.
#include "app/GameHost.h"
#include "platform/animation/Animation.h"
#include "platform/data/Resources.h"
#include "platform/drawing/pictures/Workers.h"
#include "platform/objects/Layers.h"
#include "platform/physics/Physics.h"
#include "platform/window/Offscreen.h"
#include "platform/window/Screen.h"
#include "platform/world/World.h"
#include "shell/LayerNames.h"

#include <benchmark/benchmark.h>

namespace {

using namespace platform;

// Loads a road scene into an offscreen target, lets the game run for five simulated seconds and
// then times complete frames, from BeginFrame to reading the screen back. Drawing is added as a
// module only after that run-up, so the early frames cost no rendering. One drawn frame and a wait
// for the workers come before the timed loop. The argument of the benchmark is the number of
// samples.
void RenderRoad(benchmark::State& state, const char* scene) {
    const Offscreen screen({720, 1280});
    Engine engine;
    Renderer renderer;
    renderer.SetSamples(static_cast<int>(state.range(0)));
    Screen::Set(screen.Size());
    Zephrun::GameHost::AddDataFolders();
    Layers::SetNames(Zephrun::LayerNames::All);
    engine.AddModule<Physics>();
    engine.AddModule<Animation>();
    Scenes::Load(scene);
    for (int i = 0; i < 300; ++i) engine.RunFrame(1.0 / 60); // until the runner is moving

    engine.AddModule<WorldDrawing>(renderer);
    const auto draw = [&] {
        renderer.BeginFrame(screen.Size());
        engine.RunFrame(1.0 / 60);
        renderer.ReadScreen(); // waits for the driver
    };
    draw();
    Workers::Get().Wait();
    for (auto _ : state) draw();
    // A value of 1 per iteration, turned into a rate, reads as frames per second.
    state.counters["frames"] = {1, benchmark::Counter::kIsIterationInvariantRate};
    Resources::Reset();
}

// 600 iterations of 1/60 second make ten seconds of game time, for each of the two sample counts.
void RunForTenSeconds(benchmark::internal::Benchmark* benchmark) {
    benchmark->ArgName("samples")->Arg(1)->Arg(4)->Iterations(600);
    benchmark->Unit(benchmark::kMillisecond)->MeasureProcessCPUTime()->UseRealTime();
}
BENCHMARK_CAPTURE(RenderRoad, morning, "road_Zone1")->Apply(RunForTenSeconds);
BENCHMARK_CAPTURE(RenderRoad, evening, "road_Zone4")->Apply(RunForTenSeconds);

} // namespace
