#include "profile/prizes/SpriteDropManager.h"

#include "profile/PlayerStateWriter.h"
#include "runner/character/Team.h"
#include "shell/flow/PauseSystem.h"
#include "shell/text/LanguageStringIdentifier.h"
#include "store/catalogue/VendorProduct.h"
#include "tests/GameTest.h"
#include "ui/pages/PageIdentifiers.h"

namespace {

using namespace Zephrun;
using namespace std::chrono_literals;

class SpriteDrop : public GameTest {
protected:
    SpriteDrop() { Start(); }

    static const SpriteDropManager& Drop() { return *SpriteDropManager::Instance(); }
    // Lets the wait have begun so long ago.
    static void SetElapsed(TimeSpan elapsed) {
        SpriteDropManager::RestartSpriteDropTimer({PQTime::Now() - elapsed, false});
    }
    // The message ids of the notices.
    static std::vector<int64_t> Notices() {
        std::vector<int64_t> ids;
        for (const InboxManager::InboxItem& item : PlayerState::Instance()->LocalInboxItems) {
            if (item.MenuPage == static_cast<int32_t>(MenuPageIdentifier::sprite_drop) &&
                item.TitleId == static_cast<int32_t>(LanguageStringIdentifier::INBOX_SPRITE_DROP_TITLE))
                ids.push_back(item.MessageID);
        }
        return ids;
    }
};

TEST_F(SpriteDrop, BecomesReadyAfterSevenMinutesAndCheaperBefore) {
    for (const auto& [elapsed, isReady, priceIndex] : {std::tuple<TimeSpan, bool, int>{0s, false, 2},
                                                       {2min, false, 2},
                                                       {2min + 1s, false, 1},
                                                       {5min, false, 1},
                                                       {5min + 1s, false, 0},
                                                       {7min, false, 0},
                                                       {7min + 100ms, true, 0}}) {
        SetElapsed(elapsed);
        EXPECT_EQ(Drop().IsSpriteDropReady(), isReady) << elapsed.count();
        EXPECT_EQ(Drop().GetCurrentPurchaseIndex(), priceIndex) << elapsed.count();
    }
    EXPECT_EQ(Drop().VipTimeReduction(), 3min);
    EXPECT_EQ(Vendor::GetProduct("SpriteDrop")->GetCostIndexCount(), 3) << "one for each threshold";
}

TEST_F(SpriteDrop, PostsOneNoticeForEachDropAndReplacesItAtTheNextStart) {
    RunFor(0.5);
    EXPECT_TRUE(Notices().empty());
    Drop().DecreaseSpriteDropTime(10min);
    RunFor(0.5);
    const std::vector<int64_t> first = Notices();
    EXPECT_EQ(first.size(), 1u);

    Restart();
    RunFor(0.5);
    EXPECT_EQ(Notices().size(), 1u);
    EXPECT_NE(Notices(), first);

    PlayerStateWriter writer("Open");
    SpriteDropManager::Instance()->SetupNewSpriteDrop(writer);
    writer.Dispose();
    RunFor(0.5);
    EXPECT_TRUE(Notices().empty());
}

TEST_F(SpriteDrop, PostsTheNoticeOnlyAfterTheRunHoweverItEnds) {
    const std::function<void()> endings[] = {[] { Team::RunningCharacter()->KillPlayer(); },
                                             [] { PauseSystem::Instance()->RequestQuit(); },
                                             [this] { Restart(); }};
    for (const auto& end : endings) {
        SetElapsed(0s);
        StartRun();
        SetElapsed(10min);
        RunFor(0.5);
        EXPECT_TRUE(Notices().empty());
        end();
        RunUntil([] { return !Notices().empty(); }, 5);
        PlayerStateWriter writer("Open");
        SpriteDropManager::Instance()->SetupNewSpriteDrop(writer);
        writer.Dispose();
        WaitForPages();
    }
}

TEST_F(SpriteDrop, AProfileWithoutAWaitStartsOne) {
    PlayerStateWriter writer("Old profile");
    writer.PlayerState.SetLastSpriteDropRefresh({});
    writer.Dispose();
    EXPECT_FALSE(Drop().IsSpriteDropReady());
    EXPECT_EQ(Drop().GetTimeUntilNextSpriteDrop(), 0s);
    RunFrame();
    EXPECT_GT(Drop().GetTimeUntilNextSpriteDrop(), 6min);
}

} // namespace
