// What the endless road costs: everything that a frame does for the track, its scenery and a runner on it.
#include "core/events/PQEventDispatch.h"
#include "platform/data/Resources.h"
#include "platform/objects/Engine.h"
#include "runner/character/Team.h"
#include "track/builder/TracksManager.h"

#include <benchmark/benchmark.h>

#include <chrono>

namespace {

using namespace Zephrun;

void StartRun() {
    Resources::AddFolder(SOURCE_FOLDER "/tests/track/data");
    Scenes::Load("s_tracks");
    const auto runFrames = [](int count) {
        for (int i = 0; i < count; ++i) Engine::Get().RunFrame(1.0 / 60);
    };
    runFrames(3);
    PQEventDispatch::GenerateEvent(EventNames::InitialGameLoadComplete);
    runFrames(200);
    Object& object = Object::Make("character");
    object.Add<Character>();
    Object::Make("team").Add<Team>().InitialiseCharacters({nullptr, &object, nullptr}, {});
    PQEventDispatch::GenerateEvent(EventNames::StartRunning);
    runFrames(60 * 180); // until the pools have grown
}

void FrameOfTheTrack(benchmark::State& state) {
    Engine engine;
    StartRun();
    std::vector<double> frames;
    frames.reserve(1'000'000);
    for (auto _ : state) {
        const auto start = std::chrono::steady_clock::now();
        engine.RunFrame(1.0 / 60);
        frames.push_back(
            std::chrono::duration<double, std::micro>(std::chrono::steady_clock::now() - start).count());
    }
    std::ranges::sort(frames);
    state.counters["median_us"] = frames[frames.size() / 2];
    state.counters["99.9%_us"] = frames[frames.size() * 999 / 1000];
    state.counters["worst_us"] = frames.back();
}
BENCHMARK(FrameOfTheTrack)->Iterations(60 * 600);

} // namespace
