// Renders a full 720 x 1280 frame with the available graphics driver.
#include "platform/animation/Animation.h"
#include "platform/data/Resources.h"
#include "platform/drawing/pictures/Workers.h"
#include "platform/interface/InterfaceModule.h"
#include "platform/window/Offscreen.h"

#include <benchmark/benchmark.h>

#include "tests/platform/sample/SampleWorld.cpp"

namespace {

using namespace platform;

void RenderSampleWorld(benchmark::State& state) {
    // Comes before the renderer, which needs a graphics context, and is therefore also destroyed
    // after it.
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
        engine.RunFrame(0.001); // a tiny step, so that the road does not run out
        // Reading the picture back waits for the driver, so a frame's time includes the rendering
        // itself and not just the issuing of commands.
        renderer.ReadScreen();
    };
    // The first frame gives the workers their tasks. Once they are done, the second takes up the
    // results, so the loop measures frames with nothing left to prepare.
    draw();
    Workers::Get().Wait();
    draw();
    for (auto _ : state) draw();
    Resources::Reset();
}
// CPU time is that of the whole process, so it includes the workers and any threads of the driver.
// The clock decides how many iterations run, as waiting for the driver may use little CPU time.
BENCHMARK(RenderSampleWorld)
    ->ArgName("samples")
    ->Arg(1)
    ->Arg(4)
    ->Unit(benchmark::kMillisecond)
    ->MeasureProcessCPUTime()
    ->UseRealTime();

} // namespace
