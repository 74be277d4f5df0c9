// A whole picture of 720 x 1280 on whatever driver there is.
#include "platform/window/Offscreen.h"

#include <benchmark/benchmark.h>

#include "tests/platform/drawing/SampleWorld.cpp"

namespace {

using namespace platform;

void PictureOfTheSampleWorld(benchmark::State& state) {
    const Offscreen screen({720, 1280});
    Renderer renderer;
    renderer.SetSamples(static_cast<int>(state.range(0)));
    SampleWorld world;
    world.Settle(renderer, screen.Size(), 0);
    float seconds = 0;
    for (auto _ : state) {
        world.Draw(renderer, screen.Size(), seconds += 0.016f);
        renderer.ReadScreen();
    }
    state.counters["items"] = static_cast<double>(world.ItemCount());
}
BENCHMARK(PictureOfTheSampleWorld)
    ->ArgName("samples")
    ->Arg(1)
    ->Arg(4)
    ->Unit(benchmark::kMillisecond)
    ->MeasureProcessCPUTime()
    ->UseRealTime();

} // namespace
