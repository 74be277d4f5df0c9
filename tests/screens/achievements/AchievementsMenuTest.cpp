#include "platform/objects/Scene.h"
#include "profile/PlayerStateWriter.h"
#include "profile/achievements/AchievementsManager.h"
#include "screens/achievements/AchievementEntry.h"
#include "tests/GameTest.h"
#include "ui/stacks/MenuSystem.h"

namespace {

using namespace Zephrun;

class AchievementsPage : public GameTest {
protected:
    void Open(MenuPageIdentifier page) {
        MenuSystem::Instance()->MoveToPage(page);
        WaitForPages();
    }
    static std::size_t CountRows() { return Scenes::FindAll<AchievementEntry>().size(); }
};

TEST_F(AchievementsPage, ListsEachAchievementWithItsProgress) {
    Start();
    TapAndWait("start");
    TapAndWait("achievements");
    EXPECT_TRUE(ScreenText().find("0/21|新伙伴|邀请一位新信使成为伙伴。|0%|") != std::string::npos)
        << ScreenText();
    EXPECT_EQ(CountRows(), 21u);

    PlayerStateWriter writer("Progress");
    for (const auto& [name, progress] : std::map<std::string, float>{
             {"FirstCourier", 100}, {"ThreeCouriers", 50}, {"AllCouriers", 16.7f}, {"SecondLantern", 100}})
        writer.PlayerState.SetAchievementProgress(name, progress);
    writer.Dispose();
    Open(MenuPageIdentifier::landing);
    Open(MenuPageIdentifier::achievements);
    EXPECT_TRUE(
        ScreenText().find("2/21|新伙伴|邀请一位新信使成为伙伴。|三人同行|邀请两位新信使成为伙伴。|50%|") !=
        std::string::npos)
        << ScreenText();
    EXPECT_EQ(CountAllocations(1), 0);
}

TEST_F(AchievementsPage, IsEmptyWithoutAchievements) {
    ReplaceData("templates/achievements/list.xml", "<object><AchievementsManager/></object>");
    Start();
    Open(MenuPageIdentifier::achievements);
    EXPECT_EQ(CountRows(), 0u);
    EXPECT_TRUE(ScreenText().find("|0/0|") != std::string::npos) << ScreenText();
}

} // namespace
