// A whole frame of a zone's road, drawn at 720 x 1280 on whatever driver there is.
#include "platform/animation/Animation.h"
#include "platform/data/Resources.h"
#include "platform/drawing/pictures/Workers.h"
#include "platform/objects/Layers.h"
#include "platform/window/Offscreen.h"
#include "platform/window/Screen.h"
#include "platform/world/World.h"
#include "shell/LayerNames.h"

#include <benchmark/benchmark.h>

namespace {

using namespace platform;

void PictureOfTheRoad(benchmark::State& state, const char* scene) {
    const Offscreen screen({720, 1280});
    Engine engine;
    Renderer renderer;
    renderer.SetSamples(static_cast<int>(state.range(0)));
    Screen::Set(screen.Size());
    Resources::AddFolder(SOURCE_FOLDER "/data");
    Layers::SetNames(Zephrun::LayerNames::All);
    engine.AddModule<Animation>();
    Scenes::Load(scene);
    for (int i = 0; i < 300; ++i) engine.RunFrame(1.0 / 60); // until the runner is on his way

    engine.AddModule<WorldDrawing>(renderer);
    const auto draw = [&] {
        renderer.BeginFrame(screen.Size());
        engine.RunFrame(1.0 / 60);
        renderer.ReadScreen(); // waits for the driver
    };
    draw();
    Workers::Get().Wait();
    for (auto _ : state) draw();
    state.counters["frames"] = {1, benchmark::Counter::kIsIterationInvariantRate};
    Resources::ForgetFolders();
}

void TenSecondsOfIt(benchmark::internal::Benchmark* benchmark) {
    benchmark->ArgName("samples")->Arg(1)->Arg(4)->Iterations(600);
    benchmark->Unit(benchmark::kMillisecond)->MeasureProcessCPUTime()->UseRealTime();
}
BENCHMARK_CAPTURE(PictureOfTheRoad, morning, "road_Zone1")->Apply(TenSecondsOfIt);
BENCHMARK_CAPTURE(PictureOfTheRoad, evening, "road_Zone4")->Apply(TenSecondsOfIt);

} // namespace
