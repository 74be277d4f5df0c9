// The XP ladder: idling, scrolling through it, and the animation that fills it.
#include "bench/ui/PageGame.h"

#include "profile/PlayerStateWriter.h"
#include "profile/ladder/ProgressLadderManager.h"
#include "ui/pages/PageIdentifiers.h"

namespace {

using namespace Zephrun;

// The player stands at the start of the longest level, with this much XP that the page has not shown yet.
void OpenLadder(PageGame& game, int newXp) {
    const int xp = ProgressLadderManager::GetXpForLevel(ProgressLadderManager::GetMaxXpLevel() - 2);
    PlayerStateWriter writer("Climbing the ladder");
    writer.PlayerState.SetXP(xp + newXp);
    writer.PlayerState.SetProgressLadderAnimatedXPAmount(xp);
    writer.Dispose();
    game.OpenPage(MenuPageIdentifier::progressLadder);
}

void FrameOfLadder(benchmark::State& state) {
    PageGame game;
    OpenLadder(game, 0);
    game.MeasureScrolling(state, "ladder");
}
BENCHMARK(FrameOfLadder)->Arg(0)->Arg(20)->Unit(benchmark::kMicrosecond);

// The bar starts to grow after a second and takes almost another one.
void FrameOfFillingLadder(benchmark::State& state) {
    PageGame game;
    OpenLadder(game, 1000);
    for (int i = 0; i < 60; ++i) game.Frame();
    PageGame::Measure(state, [&] { game.Frame(); });
}
BENCHMARK(FrameOfFillingLadder)->Unit(benchmark::kMicrosecond)->Iterations(30);

} // namespace
