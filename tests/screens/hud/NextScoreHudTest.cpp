/*
 * Checks the page that shows the next rival above the player during a run: the name, the points
 * still missing and a round number once the gap falls below it. The tests put rivals on the score
 * leaderboard, open the page and let the run earn the points. Rivals are placed relative to the
 * current total, and one counts as shown when the gap text equals the difference between the two
 * scores.
 */
#include "screens/hud/NextScoreHud.h"

#include "content/scoring/Scoring.h"
#include "platform/interface/Text.h"
#include "platform/text/Format.h"
#include "screens/leaderboards/LeaderboardController.h"
#include "store/events/EventLeaderboard.h"
#include "tests/AllocationCount.h"
#include "tests/RunTest.h"
#include "ui/stacks/OverlaySystem.h"

namespace {

using namespace Zephrun;

class NextScore : public RunTest {
protected:
    NextScore() { StartOn(PlainRoad); }

    static EventLeaderboard& Board() { return *LeaderboardController::Instance()->ScoreLeaderboard(); }
    // Adds a player who is so many points ahead of the run.
    static int64_t AddRival(int64_t playerId, int64_t lead, const std::string& name = "Twelve chars") {
        const int64_t score = Score().GetTotalScore() + lead;
        Board().UpdateScore(playerId, score, name);
        return score;
    }
    static std::string TextOf(std::string_view name) {
        return Scenes::FindObject("ingame_friend_score")->FindDescendant(name)->Get<Text>()->text;
    }
    // Runs until the rival with this score is shown.
    void WaitForRival(int64_t score) {
        // The total grows while the run goes on, so the expected text is worked out anew at each
        // check.
        RunUntil([=] { return TextOf("gap") == platform::ToText(score - Score().GetTotalScore(), ","); }, 10);
        RunFor(0.3);
    }
};

TEST_F(NextScore, ShowsOneRivalAfterTheOtherUntilThePlayerLeads) {
    Board() = EventLeaderboard();
    // Passing the first rival leaves a gap of somewhat less than 140 points to the second, which
    // can then fall through the boundary of 100.
    const int64_t first = AddRival(201, 60), second = AddRival(202, 200);
    Board().UpdateEntryTypeAndStatus(202, EventLeaderboard::LeaderboardEntryType::FakeFriend, {});
    OverlaySystem::Instance()->ShowPage(OverlayPageIdentifier::ingame_friend_score);
    RunFor(0.1);

    WaitForRival(first);
    EXPECT_TRUE(IsVisible("rivalName"));
    // Of the twelve characters, ten are kept and followed by an ellipsis.
    EXPECT_EQ(TextOf("rivalName"), "Twelve cha…");
    EXPECT_EQ(TextOf("boundary"), ""); // the gap was below all of them from the start

    RunUntil([=] { return Score().GetTotalScore() > first; });
    RunFor(0.1);
    EXPECT_EQ(TextOf("gap"), "0");
    WaitForRival(second);
    EXPECT_FALSE(IsVisible("rivalName")); // a made-up rival has none
    RunUntil([=] { return second - Score().GetTotalScore() < 100; });
    RunFor(0.5);
    EXPECT_EQ(TextOf("boundary"), "100");
    EXPECT_FALSE(IsVisible("gap")) << "both would say the same";

    RunUntil([=] { return Score().GetTotalScore() > second; });
    RunFor(2);
    EXPECT_EQ(TextOf("gap"), "0");
    const auto countAllocations = [&] {
        const AllocationCount allocations;
        RunFor(0.5);
        return allocations.SinceStart();
    };
    EXPECT_EQ(countAllocations(), 0); // while nobody is above the player
    // The rival is already shown when counting begins, so the next count covers a shrinking gap
    // and not the change of rival.
    WaitForRival(AddRival(203, 3000));
    EXPECT_EQ(countAllocations(), 0);
}

TEST_F(NextScore, FollowsTheRivalWhenTheLeaderboardChanges) {
    Board() = EventLeaderboard();
    // Each balloon takes two UTF-16 units, so a cut after ten units would fall inside the first
    // one. The name ends after nine characters instead.
    const int64_t score = AddRival(201, 2000, "Nine char🎈🎈");
    OverlaySystem::Instance()->ShowPage(OverlayPageIdentifier::ingame_friend_score);
    WaitForRival(score);
    EXPECT_EQ(TextOf("rivalName"), "Nine char…"); // no half of an emoji
    AddRival(202, 5000);                          // takes the row of the first
    RunFor(0.1);
    EXPECT_EQ(TextOf("gap"), platform::ToText(score - Score().GetTotalScore(), ","));

    Board() = EventLeaderboard(); // the friend is gone
    WaitForRival(AddRival(203, 3000));
}

} // namespace
