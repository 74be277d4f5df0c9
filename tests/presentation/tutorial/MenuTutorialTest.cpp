// A new player's way through the tutorial. The test only touches what the hand points at, and makes the moves
// that the prompts of a run ask for.
#include "platform/interface/Image.h"
#include "platform/objects/Scene.h"
#include "platform/text/Format.h"
#include "presentation/tutorial/FTUEManager.h"
#include "profile/PlayerState.h"
#include "profile/SpriteInventory.h"
#include "profile/characters/CharacterUnLocks.h"
#include "shell/flow/GameFlow.h"
#include "tests/CasualPlayer.h"
#include "tests/GameTest.h"
#include "tests/TutorialPlayer.h"
#include "ui/stacks/DialogSystem.h"
#include "ui/stacks/MenuSystem.h"

using namespace Zephrun;

namespace {

using Phase = FTUEManager::Phase;

constexpr int32_t menuPhases = 0x3FF;

std::string CurrentPlace() {
    const DialogSystem& dialogs = *DialogSystem::Instance();
    const GuiPage* page = dialogs.CurrentPage();
    if (!page) page = MenuSystem::Instance()->CurrentPage();
    return Format("{0} in {1}", page ? page->Identifier() : "nothing",
                  FTUEManager::ActivePhases() & menuPhases);
}

bool IsGuided() { return (FTUEManager::ActivePhases() & menuPhases) != 0; }

std::ptrdiff_t CountHands() {
    return std::ranges::count_if(Scenes::FindAll<platform::Image>(), [](const auto* image) {
        return image->Owner().Name() == "tutorialTarget" && image->Owner().IsActiveInHierarchy();
    });
}

class MenuTutorialTest : public GameTest {
protected:
    MenuTutorialTest() {
        PlayTutorial();
        SetReviveChoice(ReviveChoice::Leave);
    }

    // Waits for the hand, and touches the place at which it points. Interrupts the player once at each place.
    void FollowHand() {
        WaitForPages();
        RunUntil([] { return CountHands() > 0; }, 20);
        RunFor(0.6);
        if (CountHands() == 0) return; // the game has moved on by itself
        EXPECT_EQ(CountHands(), 1) << ScreenText();
        const std::string place = CurrentPlace();
        ASSERT_LT(++m_steps, 200) << place;
        if (m_visited.insert(place).second && m_interrupt) return m_interrupt();
        Tap("tutorialTarget");
    }

    void PlayTo(Phase phase) {
        while (!FTUEManager::IsPhaseComplete(phase) && !HasFatalFailure()) {
            if (GameFlow::Instance()->RunIniting() || GameFlow::IsRunInProgress()) {
                PlayRun();
                continue;
            }
            if (!m_playsLessons) FTUEManager::CompletePhase(Phase::Tutorial_Gameplay, true);
            SetJunctionInterval(8);
            if (IsGuided()) {
                FollowHand();
            } else { // the next phase opens with a level of the XP ladder
                SetReviveChoice(ReviveChoice::GiveUp);
                CasualPlayer(*this).PlayRun();
                SetReviveChoice(ReviveChoice::Leave);
            }
        }
    }

    void PlayRun() {
        RunUntil([] { return GameFlow::IsRunInProgress(); });
        TutorialPlayer pupil(*this);
        Autopilot pilot(*this);
        const bool isFirstMission = PlayerState::Instance()->FTUEMission == 0;
        const double end = Time::Real() + (isFirstMission ? 12 : 60);
        while (GameFlow::IsRunInProgress() && !HasFatalFailure()) {
            if (!DialogSystem::Instance()->Empty())
                IsGuided() ? FollowHand() : Back(); // the hand declines to be revived
            else if (TutorialPlayer::IsAsked())
                pupil.Step();
            else if (Time::Real() < end)
                pilot.Step();
            else
                RunFrame(); // without steering, the run ends soon
        }
    }

    void PlayToTheSecondRunner() {
        PlayTo(Phase::FTUE_Run_With_Second_Character);
        EXPECT_TRUE(CharacterUnLocks::GetIsUnlocked(Courier::Fenlo));
    }

    bool HasVisited(DialogPageIdentifier dialog) const {
        return std::ranges::any_of(m_visited, [name = platform::EnumName(dialog)](const std::string& place) {
            return place.starts_with(name);
        });
    }

    std::function<void()> m_interrupt;
    bool m_playsLessons = false; // those of the first run

private:
    std::set<std::string> m_visited;
    int m_steps = 0;
};

} // namespace

TEST_F(MenuTutorialTest, TheHandLeadsANewPlayerThroughTheWholeTutorial) {
    m_playsLessons = true;
    OfferDailyBonus();
    Start();
    PlayTo(Phase::FTUE_Inbox_First_Prize);
    // 5 at the start, 25 for the mission, and perhaps 5 for the distance. The tutorial adds nothing.
    const int32_t rings = PlayerState::Instance()->KorrinRings();
    EXPECT_TRUE(rings == 30 || rings == 35) << rings;
    PlayToTheSecondRunner();
    EXPECT_FALSE(HasVisited(DialogPageIdentifier::daily_login_bonus));

    PlayTo(Phase::FTUE_Run_With_Sprite);
    EXPECT_TRUE(HasVisited(DialogPageIdentifier::daily_login_bonus));
    EXPECT_EQ(SpriteInventory::GetNumSprites(), 1);
    PlayTo(Phase::FTUE_TurboCharger);
    EXPECT_TRUE(FTUEManager::IsEventFTUEComplete());
}

TEST_F(MenuTutorialTest, TheHandHelpsAPlayerWhoGoesElsewhereAndSpendsTheRings) {
    m_interrupt = [this] {
        if (FTUEManager::IsPhaseActive(Phase::FTUE_Character_Purchase)) SetPremiumRings(3);
        if (MenuSystem::Instance()->CurrentPageID() == MenuPageIdentifier::landing) TapAndWait("settings");
    };
    Start();
    PlayToTheSecondRunner();
}

TEST_F(MenuTutorialTest, TheHandReturnsAfterARestartAnywhere) {
    m_interrupt = [this] { Restart(); };
    Start();
    PlayToTheSecondRunner();
}

TEST_F(MenuTutorialTest, TheHandReturnsAfterTheBackKeyAnywhere) {
    m_interrupt = [this] { BackAndWait(); };
    Start();
    PlayToTheSecondRunner();
}
