// Measures movement along the track's splines.
#include "platform/objects/Engine.h"
#include "track/splines/LightWeightSpline.h"
#include "track/splines/Tracker.h"

#include <benchmark/benchmark.h>

namespace {

using namespace Zephrun;

// Times two queries on one and the same spline: advancing a tracker and reading its transform, and
// finding the point adjacent to a given position. The spline is a component of a new object, and
// both benchmarks create their Engine before asking for it.
LightWeightSpline& MakeSpline(const std::string& path) {
    LightWeightSpline& spline = Object::Make("spline").Add<LightWeightSpline>();
    spline.SetPath(path);
    return spline;
}

void AdvanceTracker(benchmark::State& state) {
    Engine engine;
    LightWeightSpline& spline = MakeSpline("0 0 0, 0 0 12, 4 0 17 60, 10 0 20 90");
    engine.RunFrame(1.0 / 60);
    Tracker tracker(spline.FindNearestPointOnSpline({0, 0, 0}));
    glm::vec3 position;
    glm::quat rotation;
    for (auto _ : state) {
        // The tracker is not put back between iterations, so each one continues from where the
        // last one stopped.
        tracker.AdvanceAlongSpline(20, &spline);
        tracker.GetTransform(position, rotation);
        benchmark::DoNotOptimize(position);
    }
}
BENCHMARK(AdvanceTracker);

void FindAdjacentPoint(benchmark::State& state) {
    Engine engine;
    LightWeightSpline& spline = MakeSpline("0 0 0, 0 0 12, 4 0 17 60, 10 0 20 90");
    for (auto _ : state)
        benchmark::DoNotOptimize(spline.FindAdjacentPointOnSpline({2, 0, 15.5f}, {0.4f, 0, 0.9f}));
}
BENCHMARK(FindAdjacentPoint);

} // namespace
