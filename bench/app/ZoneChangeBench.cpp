// Plays and draws a team of three from a fork to the exit of its tunnel, through the list of zones. The
// player always picks another runner, so the characters are loaded again too.
#include "bench/app/DrawnGame.h"
#include "platform/window/Offscreen.h"
#include "runner/character/CharacterDefaultParameters.h"
#include "runner/character/Team.h"
#include "track/supply/TrackResourcesManager.h"

#include <benchmark/benchmark.h>

#include <malloc.h>

namespace {

using namespace Zephrun;

bool IsRunnerInTunnel() {
    return Team::RunningCharacter()->CurrentSegment()->SegmentType() == TrackSegment::Type::Tunnel;
}

// Drawing compiles the shaders and uploads the meshes and pictures that are in view.
void DrawBriefly(DrawnGame& game) {
    game.IsDrawing = true;
    game.RunFor(0.1);
    game.IsDrawing = false;
}

// Leaves the times of the frames from the fork to the exit in `game`. Unless `isTimed`, only the first frames
// of the new zone are drawn, which uploads its meshes.
void ChangeZone(DrawnGame& game, bool isTimed) {
    game.RunUntil([] { return Team::RunningCharacter()->CurrentSegment()->IsFork(); }, 120);
    game.IsDrawing = isTimed;
    game.RunFor(0.1); // a player has seen the fork by now
    game.ResetTimes();
    game.RunUntil([&] { return game.IsVisible("lane0"); });
    game.RunFor(0.5);
    game.Tap("lane0");
    game.RunUntil([] { return !IsRunnerInTunnel(); });
    DrawBriefly(game);
}

double HeapMegabytes(DrawnGame& game) {
    game.ExpireGpuCaches();
    const auto heap = mallinfo2();
    return static_cast<double>(heap.uordblks + heap.hblkhd) / 1e6;
}

void ZoneChange(benchmark::State& state) {
    const Offscreen screen(DrawnGame::PictureSize);
    DrawnGame game(nullptr);
    game.ReplaceData("Track/Junctions.xml", R"(<object><section>
        <segment/><segment/><segment><use template="track/splitter" m_lane="Middle" Distance="27"/></segment>
        <use template="track/fork_split"/><segment/></section></object>)");
    game.Start();
    DrawBriefly(game); // like a player, see a menu before the run
    game.SetTeam(GameDriver::Courier::Fenlo, GameDriver::Courier::Velko, GameDriver::Courier::Umbrik);
    game.SetJunctionInterval(5);
    CharacterDefaultParameters::Instance()->m_characterParameters.m_debugInvincible = true;
    game.SetRunSpeed(26);
    game.StartRun();
    DrawBriefly(game);

    const std::size_t zones = TrackResourcesManager::s_normalZones.size();
    double longest = 0;
    for (auto _ : state) {
        for (std::size_t i = 0; i < zones; ++i) {
            ChangeZone(game, true);
            const auto record = [&](const std::string& suffix, const std::vector<double>& seconds) {
                double& counter = state.counters[TrackResourcesManager::Instance()->CurrentZoneID() + suffix];
                counter = std::max(counter, std::ranges::max(seconds) * 1e3);
            };
            record("_ms", game.FrameSeconds);
            record("_cpu_ms", game.MainThreadSeconds);
            longest = std::max(longest, std::ranges::max(game.FrameSeconds));
        }
        state.SetIterationTime(longest);
    }
    const double heap = HeapMegabytes(game);
    for (std::size_t i = 0; i < 2 * zones; ++i) ChangeZone(game, false);
    state.counters["heap_mb"] = heap;
    state.counters["heap_growth_mb"] = HeapMegabytes(game) - heap;
}

// The time column shows the longest frame. The counters show it for each zone that was entered, by the clock
// and in CPU time of the main thread. The heap's growth is that of two further rounds.
BENCHMARK(ZoneChange)->Iterations(1)->UseManualTime()->Unit(benchmark::kMillisecond);

} // namespace
