// A whole frame of 720 x 1280 on whatever driver there is.
#include "platform/animation/Animation.h"
#include "platform/data/Resources.h"
#include "platform/drawing/pictures/Workers.h"
#include "platform/interface/InterfaceModule.h"
#include "platform/window/Offscreen.h"

#include <benchmark/benchmark.h>

#include "tests/platform/sample/SampleWorld.cpp"

namespace {

using namespace platform;

void PictureOfTheSampleWorld(benchmark::State& state) {
    const Offscreen screen({720, 1280});
    Renderer renderer;
    renderer.SetSamples(static_cast<int>(state.range(0)));
    Engine engine;
    engine.AddModule<Animation>();
    engine.AddModule<WorldDrawing>(renderer);
    engine.AddModule<InterfaceModule>(&renderer);
    Resources::AddFolder(SOURCE_FOLDER "/tests/platform/sample/data");
    Scenes::Load("sample_world");
    const auto draw = [&] {
        renderer.BeginFrame(screen.Size());
        engine.RunFrame(0.001); // the road must last
        renderer.ReadScreen();
    };
    draw();
    Workers::Get().Wait();
    draw();
    for (auto _ : state) draw();
    Resources::ForgetFolders();
}
BENCHMARK(PictureOfTheSampleWorld)
    ->ArgName("samples")
    ->Arg(1)
    ->Arg(4)
    ->Unit(benchmark::kMillisecond)
    ->MeasureProcessCPUTime()
    ->UseRealTime();

} // namespace
