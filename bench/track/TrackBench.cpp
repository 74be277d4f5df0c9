// Measures the endless road with the game's real data and the RoadTour runner. Nothing is drawn.
#include "app/GameHost.h"
#include "platform/animation/Animation.h"
#include "platform/data/Resources.h"
#include "platform/objects/Layers.h"
#include "platform/objects/Random.h"
#include "platform/physics/Physics.h"
#include "presentation/world/SkyboxController.h"
#include "runner/character/Team.h"
#include "shell/LayerNames.h"
#include "track/builder/TracksManager.h"
#include "track/supply/TrackResourcesManager.h"

#include <benchmark/benchmark.h>

#include <ctime>

namespace {

using namespace Zephrun;

void RunFrames(int count) {
    for (int i = 0; i < count; ++i) Engine::Get().RunFrame(1.0 / 60);
}

void StartTour() {
    GameHost::AddDataFolders();
    Layers::SetNames(LayerNames::All);
    Scenes::Load("road_Zone1");
    RunFrames(200);
    Scenes::FindFirst<SkyboxController>()->SetEnabled(false); // its draw items would not be rendered
}

// Returns the CPU time of this thread.
double Microseconds() {
    timespec time{};
    clock_gettime(CLOCK_THREAD_CPUTIME_ID, &time);
    return static_cast<double>(time.tv_sec) * 1e6 + static_cast<double>(time.tv_nsec) / 1e3;
}

// Runs ten minutes of frames, each with one physics step, covering the track builder, the runner and
// everything that moves along the track. Every iteration runs the same road and each frame keeps its best
// time, so the worst frame shows the game's own cost without system noise.
void TrackBuilderFrame(benchmark::State& state, bool withContactsAndAnimation) {
    std::vector<double> frames(60 * 600, std::numeric_limits<double>::max());
    for (auto _ : state) {
        Engine engine;
        Random::Seed(1);
        if (withContactsAndAnimation) {
            engine.AddModule<Physics>();
            engine.AddModule<Animation>();
        }
        StartTour();
        RunFrames(60 * 180); // until the pools have grown
        for (double& frame : frames) {
            const double start = Microseconds();
            RunFrames(1);
            frame = std::min(frame, Microseconds() - start);
        }
    }
    std::ranges::sort(frames);
    state.counters["median_us"] = frames[frames.size() / 2];
    state.counters["worst_us"] = frames.back();
}
BENCHMARK_CAPTURE(TrackBuilderFrame, alone, false)->Unit(benchmark::kMillisecond)->Iterations(3);
BENCHMARK_CAPTURE(TrackBuilderFrame, withContactsAndAnimation, true)
    ->Unit(benchmark::kMillisecond)
    ->Iterations(3);

// Unloads one zone, loads another and builds the start of its track.
void StartInAnotherZone(benchmark::State& state) {
    Engine engine;
    StartTour();
    Team::RunningCharacter()->MainTrackMovementController().SetEnabled(false); // as between two runs
    TrackResourcesManager& resources = *TrackResourcesManager::Instance();
    for (auto _ : state) {
        const std::string other = resources.CurrentZoneID() == "Zone1" ? "Zone2" : "Zone1";
        TracksManager::Instance()->ResetTrack(0, {other}, true);
        while (!TracksManager::Instance()->IsReadyForRun()) RunFrames(1);
    }
}
BENCHMARK(StartInAnotherZone)->Unit(benchmark::kMillisecond)->Iterations(10);

} // namespace
