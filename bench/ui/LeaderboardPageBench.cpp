// The friends' leaderboard with 100 friends: idling, and scrolling through it.
#include "bench/ui/PageGame.h"

#include "core/events/PQEventDispatch.h"
#include "screens/leaderboards/LeaderboardController.h"
#include "store/events/EventLeaderboard.h"
#include "ui/pages/PageIdentifiers.h"

namespace {

using namespace Zephrun;

void FrameOfLeaderboard(benchmark::State& state) {
    PageGame game;
    game.OpenPage(MenuPageIdentifier::leaderboards);
    game.RunFor(1); // the server's answer must not replace the friends
    for (int i = 0; i < 100; ++i)
        LeaderboardController::Instance()->ScoreLeaderboard()->UpdateScore(1000 + i, 500 * i, "");
    PQEventDispatch::GenerateEvent(EventNames::LeaderboardFriendRequestChanged, std::string(), true);
    game.MeasureScrolling(state, "board");
}
BENCHMARK(FrameOfLeaderboard)->Arg(0)->Arg(20)->Unit(benchmark::kMicrosecond);

} // namespace
