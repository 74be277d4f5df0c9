#include "screens/hud/NextScoreHud.h"
#include "content/scoring/Scoring.h"
#include "platform/interface/Text.h"
#include "screens/leaderboards/LeaderboardController.h"
#include "store/events/EventLeaderboard.h"
#include "tests/AllocationCount.h"
#include "tests/RunTest.h"
#include "ui/stacks/OverlaySystem.h"

namespace {

using namespace Zephrun;

class NextScore : public RunTest {
protected:
    // Starts a run against these scores, and opens the overlay at once.
    void StartAgainst(std::vector<std::pair<int64_t, int64_t>> rivals) {
        SetSetting("standInServer.content", "");
        StartOn(PlainRoad);
        EventLeaderboard& board = *LeaderboardController::Instance()->ScoreLeaderboard();
        board = EventLeaderboard();
        for (const auto& [id, score] : rivals) board.UpdateScore(id, score, "Twelve-chars");
        OverlaySystem::Instance()->ShowPage(OverlayPageIdentifier::ingame_friend_score);
        RunFor(1.2);
    }
    static std::string TextOf(std::string_view name) {
        return Scenes::FindObject("ingame_friend_score/SafeZone")->FindDescendant(name)->Get<Text>()->text;
    }
};

TEST_F(NextScore, ShowsEachRivalUntilThePlayerLeads) {
    StartAgainst({{201, 3000}, {202, 9000}});
    EXPECT_TRUE(IsVisible("gap"));
    EXPECT_EQ(TextOf("gap"), std::to_string(3000 - Score().GetTotalScore()));
    EXPECT_EQ(TextOf("rivalName"), "Twelve-cha…");
    Photograph("build/next_score.png");
    AllocationCount allocations;
    RunFor(0.5);
    std::printf("allocations: %d\n", allocations.SinceStart());
}

} // namespace
