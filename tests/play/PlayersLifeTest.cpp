/*
 * Takes one profile through ten chapters, from the first start of the game to a restart on the
 * next day, and checks the screen, the purse or the inbox on the way. The single test calls the
 * chapters in the order of its table. They share the running game, the profile and the two players
 * m_guided and m_player, so a chapter also relies on the page or run that its predecessor leaves
 * open. RunFrame() lets m_openings watch the frames, and after each chapter the test collects its
 * faults along with the errors that were logged.
 */
#include "presentation/tutorial/FTUEManager.h"
#include "profile/PlayerState.h"
#include "profile/PlayerStats.h"
#include "profile/SpriteInventory.h"
#include "profile/missions/Mission.h"
#include "profile/missions/MissionManager.h"
#include "runner/character/Team.h"
#include "shell/flow/GameFlow.h"
#include "store/tickets/TicketManager.h"
#include "tests/CasualPlayer.h"
#include "tests/GuidedPlayer.h"
#include "tests/PageOpenings.h"
#include "tests/TutorialPlayer.h"
#include "tests/server/SessionTest.h"
#include "ui/stacks/MenuSystem.h"

namespace {

using namespace Zephrun;

// A new player's first two days, by touch alone, against the stand-ins of the publisher and the game server.
// Each chapter begins where the one before it ended. Nothing is given to the player: the events open through
// the XP of the missions, after about six minutes of play.
class PlayersLife : public SessionTest {
public:
    PlayersLife()
        : SessionTest(GTEST_FLAG_GET(random_seed) + 1) { // fixed unless --gtest_random_seed is given
        // These choices are made before FirstRun() calls Start(), so the game already finds them
        // when it comes up.
        PlayTutorial();
        OfferDailyBonus();
        OfferEvents();
        SetSetting("standInServer.content", "standins/server.xml");
    }

    // The text says "run 100 metres in a single run", at 100%, followed by the 25.
    void FirstRun() {
        Start();
        m_guided.PlayTo(Phase::FTUE_Start);
        EXPECT_TRUE(Shows("单局奔跑100米|100%|25|")) << ScreenText();
    }

    // Goes on from the phase that FirstRun() reached, without a new start.
    void SecondRunner() {
        m_guided.PlayTo(Phase::FTUE_Run_With_Second_Character);
        EXPECT_EQ(Team::Instance()->CurrentCharacterType(), Courier::Fenlo) << "after a swap in the tunnel";
    }

    // The slot is checked while the companion's run is still going on. Only then may the run end,
    // and the landing page is opened because Purchase() looks for the store's button there.
    void Companion() {
        m_guided.PlayTo(Phase::FTUE_Run_With_Sprite);
        EXPECT_TRUE(SpriteInventory::GetRunningSpriteInSlot(1));
        WaitForResults();
        m_player.GoToLandingPage();
    }

    // The balance is read before the first tap, so the comparison covers the whole way through the
    // store. The question offers a handful of rings for 6 yuan. A player with 5 premium rings must
    // have 35 once the confirmation is shown.
    void Purchase() {
        const int32_t before = PremiumRings();
        TapAndWait("store");
        Tap("korrinTab");
        RunFor(0.5);
        TapNth("buy", 1); // below the membership
        RunFrame();
        EXPECT_TRUE(Shows("一把珂琳环|价格：6元")) << ScreenText();
        Tap("yes");
        RunUntil([] { return IsShown(Dialog::purchase_confirmed); });
        EXPECT_EQ(PremiumRings(), before + 30);
        m_player.GoToLandingPage();
    }

    // With the choice Leave, the dialog stays open for this test to tap on, so it has to be set
    // before the runner falls. The runner takes input again only after the revival, and by then
    // exactly 2 premium rings must be gone. The run is left going, because CompletedMission()
    // continues it.
    void Revive() {
        StartRun();
        SetReviveChoice(ReviveChoice::Leave);
        RunUntil([] { return IsVisible("cancelRevive"); }, 120);
        RunFor(0.3); // until the dialog has popped in
        const int32_t before = PremiumRings();
        Tap("Button_ringrevive");
        RunUntil([] { return Team::RunningCharacter()->EnableInput(); }, 5);
        EXPECT_EQ(PremiumRings(), before - 2);
        // From here on no chapter taps on the revive dialog, and WaitForResults() needs runs that
        // come to an end.
        SetReviveChoice(ReviveChoice::GiveUp);
    }

    // The revived runner reaches the goal.
    void CompletedMission() {
        // The mission is looked up once, before it is complete, so the condition keeps asking
        // about the same one while the autopilot plays.
        const Mission& mission = *MissionManager::Instance()->GetCurrentMission(/*isChainA*/ true);
        Autopilot(*this).PlayUntil([&] { return mission.IsComplete(); });
        WaitForResults();
        RunFor(3); // until the rings are counted
        // The run's own rings must be counted by now. Otherwise they would mix with the mission's
        // reward, and the difference would not be exactly 150.
        const int32_t before = Rings();
        TapAndWait("continue");
        RunUntil([] { return Shows("任务完成！|单局奔跑500米|100%|"); });
        // The button was already there on the page before, so this wait comes after the one for
        // the mission's text. LevelUp() taps on it next.
        RunUntil([] { return IsVisible("continue"); });
        EXPECT_EQ(Rings(), before + 150);
    }

    // Begins on the page of the completed mission, whose XP brings the level-up. The text reads
    // "Level up!" with the new level, 4.
    void LevelUp() {
        RunFor(2); // until the button has popped in
        Tap("continue");
        RunUntil([] { return IsShown(Dialog::level_up_interstitial); });
        RunFor(1);
        EXPECT_TRUE(Shows("|升级！|4|")) << ScreenText();
        m_guided.PlayTo(Phase::FTUE_Events);
        WaitForPages();
        EXPECT_TRUE(IsOn(MenuPageIdentifier::Events_Info)) << "the level opens the live events";
        m_player.GoToLandingPage();
    }

    // The day passes before the restart, so the game meets the new date as it starts. The inbox
    // may hold more than the bonus, hence at least 200 rings and not an exact sum.
    void NextDay() {
        PassTime(std::chrono::days(1));
        Restart();
        TapAndWait("start");
        EXPECT_TRUE(IsShown(Dialog::daily_login_bonus)) << ScreenText();
        m_player.GoToLandingPage();
        const int32_t before = Rings();
        m_player.ClaimInbox();
        EXPECT_GE(Rings(), before + 200) << "the first day's bonus; the second one is a box";
    }

    // Starts from the landing page and takes the third banner from the top. The ticket is counted
    // just before the run begins, which must cost exactly one.
    void BossFight() {
        TapAndWait("events");
        RunFor(0.5); // a new page takes no taps before the player has seen it
        TapNth("eventBanner", 2);
        WaitForPages();
        RunFor(0.5);
        EXPECT_TRUE(Shows("沃贝克的风暴|")) << ScreenText();
        const int32_t tickets = PlayerState::Instance()->Tickets;
        Tap("run");
        RunUntil([] { return GameFlow::RunInProgress(); });
        EXPECT_EQ(PlayerState::Instance()->Tickets, tickets - 1);
        TutorialPlayer pupil(*this);
        Autopilot pilot(*this);
        // Each pass lets one of the two players take a step: the pupil while the tutorial asks for
        // something, otherwise the autopilot. A run that ends before the fifth hit fails here
        // instead of looping for ever. The assertion leaves only this chapter, and the test then
        // stops at HasFailure().
        while (PlayerStats::GetStat(PlayerStats::Stat::VorbekHit_Run) < 5) {
            ASSERT_TRUE(GameFlow::RunInProgress());
            TutorialPlayer::IsAsked() ? pupil.Step() : pilot.Step();
        }
        WaitForResults();
        m_player.GoToLandingPage();
        const int32_t before = Rings();
        m_player.ClaimInbox();
        EXPECT_GE(Rings(), before + 200) << "the reward for five hits";
    }

    // With 40 seconds left until the next ticket, for example, a minute of play lets it arrive
    // before anything is compared.
    void LastRestart() {
        // No new ticket may fall due during the restart.
        if (TicketManager::Instance()->GetTimeUntilNextTicket() < std::chrono::minutes(1)) RunFor(60);
        // Taken after the wait, since the tickets are part of the text.
        const std::string before = Belongings();
        Synchronise();
        Restart();
        TapAndWait("start");
        EXPECT_EQ(Belongings(), before);
        Synchronise();
    }

protected:
    using Phase = FTUEManager::Phase;

    // Watches after the frame's own work, so that it sees what the frame has led to.
    void RunFrame() override {
        SessionTest::RunFrame();
        m_openings.Watch();
    }

    static bool IsOn(MenuPageIdentifier page) { return MenuSystem::Instance()->CurrentPageID() == page; }
    static int32_t PremiumRings() { return PlayerState::Instance()->KorrinRings(); }
    // One text for everything, so that a failed comparison shows at once which amount differs.
    static std::string Belongings() {
        const PlayerState& profile = *PlayerState::Instance();
        return Format("{0} gold and {1} premium rings, {2} XP, {3} companions, {4} tickets", profile.Rings,
                      profile.KorrinRings(), profile.XP, SpriteInventory::GetNumSprites(), profile.Tickets);
    }

    // Nobody steers, so the run ends soon.
    void WaitForResults() {
        RunUntil([] { return IsOn(MenuPageIdentifier::results); }, 180);
        WaitForPages();
    }
    // Taps one of several buttons with the same name. They count from 0, and from the top of the list.
    void TapNth(std::string_view name, std::size_t index) {
        // If there are fewer such buttons than expected, at() throws, and the test reports that as
        // a failure of the chapter.
        std::vector<glm::vec2> places;
        for (const VisibleButton& button : VisibleButtons())
            if (button.Name == name) places.push_back(button.Center);
        TapAt(places.at(index));
    }

    PageOpenings m_openings;
    GuidedPlayer m_guided{*this};
    CasualPlayer m_player{*this, static_cast<unsigned>(GTEST_FLAG_GET(random_seed))};
};

TEST_F(PlayersLife, LeavesTheSameProfileOnTheDeviceAndTheServer) {
    const std::pair<const char*, void (PlayersLife::*)()> chapters[] = {
        {"the first run", &PlayersLife::FirstRun},
        {"the second runner", &PlayersLife::SecondRunner},
        {"the companion", &PlayersLife::Companion},
        {"the purchase", &PlayersLife::Purchase},
        {"the revive", &PlayersLife::Revive},
        {"the completed mission", &PlayersLife::CompletedMission},
        {"the level-up", &PlayersLife::LevelUp},
        {"the next day", &PlayersLife::NextDay},
        {"the boss fight", &PlayersLife::BossFight},
        {"the last restart", &PlayersLife::LastRestart}};
    // An exception, for instance from TapNth(), becomes a failure that carries the chapter's name.
    // The errors and faults are still collected after it, as they may explain it. Later chapters
    // would only fail as a consequence, so the first failure ends the test.
    for (const auto& [name, play] : chapters) {
        SCOPED_TRACE(name);
        try {
            (this->*play)();
        } catch (const std::exception& error) {
            ADD_FAILURE() << error.what();
        }
        EXPECT_EQ(TakeErrors(), std::vector<std::string>{});
        EXPECT_EQ(m_openings.TakeFaults(), std::set<std::string>{});
        if (HasFailure()) return;
    }
}

} // namespace
