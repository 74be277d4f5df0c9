#include "screens/levelup/TeamXpPage.h"

#include "tests/ui/PageTest.h"

namespace {

using namespace Zephrun;

class TeamXp : public PageTest {
protected:
    TeamXp() {
        WritePage(Menu::multiplierup, "class='TeamXpPage' m_fadeTransition='false'");
        WritePage(Menu::mission_prize);
        m_menus.MoveToPage(Menu::multiplierup);
        Settle();
    }
    TeamXpPage& Page() { return *m_registry.GetGuiPageIfLoaded<TeamXpPage>(Menu::multiplierup); }
    bool HasMovedOn() const { return m_menus.CurrentPageID() == Menu::mission_prize; }
};

TEST_F(TeamXp, ThePageMovesOnAfterAllThreeSlots) {
    for (const int32_t slot : {0, 2, 0}) Page().ExperienceLevelReached(slot);
    RunFrames(30, 0.05);
    EXPECT_FALSE(HasMovedOn());
    Page().ExperienceLevelReached(1);
    RunFrames(18, 0.05);
    EXPECT_FALSE(HasMovedOn());
    Page().ExperienceLevelReached(1);
    Settle();
    EXPECT_TRUE(HasMovedOn());
    EXPECT_EQ(m_menus.PageCount(), 1);
}

TEST_F(TeamXp, APlayerCanSkipTheWait) {
    for (const int32_t slot : {0, 1, 2, 3}) Page().ExperienceLevelReached(slot);
    Page().SkipDelay();
    Settle();
    EXPECT_TRUE(HasMovedOn());
}

} // namespace
