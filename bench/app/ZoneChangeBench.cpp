// Plays and draws a team of three from a fork to the exit of its tunnel, twice through the list of zones. The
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

// Leaves the times of the frames from the fork to the exit in `game`.
void ChangeZone(DrawnGame& game) {
    game.RunUntil(
        [] {
            TrackRunner& runner = *Team::RunningCharacter()->TrackRunner();
            const TrackSegment* next = runner.GetCurrentTrack()->GetNextSegment(runner.GetCurrentSegment());
            return next && next->IsFork();
        },
        120);
    game.IsDrawing = true; // uploads the meshes that a player has seen by now
    game.RunUntil([] { return Team::RunningCharacter()->CurrentSegment()->IsFork(); });
    game.ResetTimes();
    game.RunUntil([&] { return game.IsVisible("lane0"); });
    game.RunFor(1);
    game.Tap("lane0");
    game.RunUntil([] { return !IsRunnerInTunnel(); });
    game.RunFor(0.5);
    game.IsDrawing = false;
}

double HeapMegabytes() {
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
    game.SetTeam(GameDriver::Courier::Fenlo, GameDriver::Courier::Velko, GameDriver::Courier::Umbrik);
    game.SetJunctionInterval(5);
    CharacterDefaultParameters::Instance()->m_characterParameters.m_debugInvincible = true;
    game.StartRun();

    double longest = 0;
    const auto playAllZones = [&] {
        for (std::size_t i = 0; i < TrackResourcesManager::s_normalZones.size(); ++i) {
            ChangeZone(game);
            const auto record = [&](const std::string& suffix, const std::vector<double>& seconds) {
                double& counter = state.counters[TrackResourcesManager::Instance()->CurrentZoneID() + suffix];
                counter = std::max(counter, std::ranges::max(seconds) * 1e3);
            };
            record("_ms", game.FrameSeconds);
            record("_cpu_ms", game.MainThreadSeconds);
            longest = std::max(longest, std::ranges::max(game.FrameSeconds));
        }
        return HeapMegabytes();
    };
    for (auto _ : state) {
        const double afterFirstRound = playAllZones();
        state.counters["heap_growth_mb"] = playAllZones() - afterFirstRound;
        state.counters["heap_mb"] = afterFirstRound;
        state.SetIterationTime(longest);
    }
}

// The time column shows the longest frame. The counters show it for each zone that was entered, by the clock
// and in CPU time of the main thread. The heap's growth is that of the second round.
BENCHMARK(ZoneChange)->Iterations(1)->UseManualTime()->Unit(benchmark::kMillisecond);

} // namespace
