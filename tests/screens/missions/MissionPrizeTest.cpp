#include "platform/files/Files.h"
#include "platform/interface/Image.h"
#include "platform/interface/Text.h"
#include "profile/PlayerStateDictionary.h"
#include "profile/PlayerStateWriter.h"
#include "profile/ladder/ProgressLadderManager.h"
#include "profile/missions/Mission.h"
#include "profile/missions/MissionManager.h"
#include "screens/missions/MissionBox.h"
#include "screens/missions/MissionWidgets.h"
#include "shell/flow/PauseSystem.h"
#include "tests/RunTest.h"
#include "tests/SoundLog.h"
#include "tests/TextFaults.h"

namespace {

using namespace Zephrun;

// The mission boxes of the pause page and of the page with the prizes.
class MissionBoxes : public RunTest {
protected:
    MissionBoxes() {
        // The game's own criteria, with missions of this test.
        std::string scene = Files::ReadText(SOURCE_FOLDER "/data/scenes/s_missions.xml").value();
        scene.resize(scene.find("<!-- Chain A"));
        for (const bool isChainA : {true, false}) {
            int id = 0;
            for (const auto& [name, goal, description, prize] : Chain(isChainA)) {
                const bool isLong = !std::string_view(description).ends_with("_SINGLE_RUN");
                scene += Format("<use template='missions/{0}' name='{1}' m_ID='{2}' m_IsChainA='{3}' {4} "
                                "m_descriptionId='{5}'><Reward {6}/><Reward m_productId='XP' "
                                "m_integer='60'/></use>",
                                isLong ? "long_mission" : "mission", name, id++, isChainA ? "true" : "false",
                                goal, description, prize);
            }
        }
        ReplaceData("scenes/s_missions.xml", scene + "</object></scene>");
        SetRoad(PlainRoad);
        Start();
        SetPremiumRings(20);
    }

    struct Goal {
        const char *Name, *Criterion, *Description, *Prize;
    };
    static std::vector<Goal> Chain(bool isChainA) {
        const char* const gold = "m_productId='GoldRing' m_integer='150'";
        if (!isChainA)
            return {{"LaneChanges30", "m_primaryCriteria='CriteriaChangeLanes' m_NumericalTarget='30'",
                     "MISSION_CHANGE_LANES_SINGLE_RUN", gold},
                    {"Enemies15", "m_primaryCriteria='CriteriaDestroyEnemy' m_NumericalTarget='15'",
                     "MISSION_DESTROY_ENEMIES", gold},
                    {"Rolls15", "m_primaryCriteria='CriteriaRoll' m_NumericalTarget='15'",
                     "MISSION_ROLLING_SINGLE_RUN", gold},
                    {"SameLane250", "m_primaryCriteria='CriteriaDistance' m_NumericalTarget='250'",
                     "MISSION_RUN_STAY_IN_LANE", gold}}; // the longest text
        return {{"Distance500", "m_primaryCriteria='CriteriaDistance' m_NumericalTarget='500'",
                 "MISSION_RUN_DISTANCE_SINGLE_RUN", gold},
                {"Rings300", "m_primaryCriteria='CriteriaCollectRings' m_NumericalTarget='300'",
                 "MISSION_COLLECT_RINGS", gold},
                {"Jumps20", "m_primaryCriteria='CriteriaJump' m_NumericalTarget='20'",
                 "MISSION_JUMPING_SINGLE_RUN", gold},
                {"Orbs60", "m_primaryCriteria='CriteriaCollectOrbs' m_NumericalTarget='60'",
                 "MISSION_COLLECT_ORBS", gold},
                {"Springs5", "m_primaryCriteria='CriteriaUsedSpring' m_NumericalTarget='5'",
                 "MISSION_JUMP_ON_SPRINGS", "m_productId='SilverBox' m_integer='2'"},
                {"Hoops5", "m_primaryCriteria='CriteriaEnteredHoop' m_NumericalTarget='5'",
                 "MISSION_ENTER_HOOPS", "m_productId='KorrinRing' m_integer='2'"}};
    }
    // The start of a long level. A new level would open the ladder's page after the prizes.
    static int32_t StartingXP() { return ProgressLadderManager::GetXpForLevel(16); }

    static MissionManager& Manager() { return *MissionManager::Instance(); }
    // Starts a run with these missions of the two chains.
    void StartRunOnTheChains(int32_t missionA = 0, int32_t missionB = 0) {
        PlayerStateWriter writer("Test");
        Manager().SetFTUEMission(-1, writer);
        writer.PlayerState.SetChainAMission(missionA);
        writer.PlayerState.SetChainBMission(missionB);
        writer.PlayerState.SetXP(StartingXP());
        writer.PlayerState.SetProgressLadderAnimatedXPAmount(StartingXP());
        writer.Dispose();
        Manager().UpdateIndicies(3);
        StartRun();
    }
    static void SetProgress(bool isChainA, int64_t progress) {
        Manager().GetCurrentMission(isChainA)->m_progress = progress;
    }
    // Ends the run after its missions were completed, and waits until the page has opened.
    void OpenThePrizes(bool completesA, bool completesB) {
        if (completesA) SetProgress(true, 10000);
        if (completesB) SetProgress(false, 10000);
        RunFor(0.1);
        PauseSystem::Instance()->RequestQuit();
        WaitForResults();
        TapAndWait("continue");
        EXPECT_EQ(Page(), MenuPageIdentifier::mission_prize);
    }
    static PageId Page() { return MenuSystem::Instance()->CurrentPageID(); }
    // The box "missionA" or "missionB" of the page that is open.
    static Object& Card(std::string_view name) {
        return *MenuSystem::Instance()->CurrentPage()->Owner().FindDescendant(name);
    }
    static std::string TextOf(const Object& box, std::string_view name) {
        return box.FindDescendant(name)->Get<Text>()->text;
    }
    static std::string Missions() {
        std::string names;
        for (const bool isChainA : {true, false}) {
            const Mission* mission = Manager().GetCurrentMission(isChainA);
            names += (mission ? mission->Name() : "none") + (mission && mission->IsComplete() ? "! " : " ");
        }
        return names;
    }
    // The gold rings and XP that the player owns or can still claim.
    static std::pair<int32_t, int32_t> Earned() {
        const PlayerState& profile = *PlayerState::Instance();
        std::pair earned(profile.Rings, profile.XP - StartingXP());
        for (const InboxManager::InboxItem& item : profile.LocalInboxItems) {
            if (item.ProductId == "GoldRing") earned.first += item.RewardInteger;
            if (item.ProductId == "XP") earned.second += item.RewardInteger;
        }
        return earned;
    }
};

TEST_F(MissionBoxes, PayBothMissionsAndMoveOnToTheNextOnes) {
    StartRunOnTheChains();
    OpenThePrizes(true, true);
    EXPECT_EQ(PlayerState::Instance()->Rings, 0);
    RunFor(0.9);
    EXPECT_EQ(TextOf(Card("missionA"), "percent"), "100%");
    EXPECT_TRUE(Shows("任务完成！")) << ScreenText();
    EXPECT_FALSE(IsVisible("continue"));
    EXPECT_TRUE(IsVisible("dark")); // the background

    RunUntil([] { return IsVisible("continue"); }, 8);
    EXPECT_EQ(Earned(), std::pair(300, 120));
    EXPECT_TRUE(PlayerState::Instance()->LocalInboxItems.empty());
    RunFor(1.5); // the button grows
    EXPECT_EQ(Missions(), "Rings300 Enemies15 ");
    EXPECT_EQ(TextOf(Card("missionA"), "description"), "收集300个金环");
    EXPECT_EQ(TextOf(Card("missionB"), "percent"), "0%");
    EXPECT_TRUE(Shows("下一个目标")) << ScreenText();
    RunFor(2); // until the counters and stars have stopped
    EXPECT_EQ(CountAllocations(0.5), 0);
    TapAndWait("continue");
    EXPECT_EQ(Page(), MenuPageIdentifier::landing);
    EXPECT_FALSE(IsVisible("dark"));
}

TEST_F(MissionBoxes, ATapSkipsTheAnimationAndBuysNothing) {
    StartRunOnTheChains(1, 1);
    SetProgress(false, 10);
    OpenThePrizes(true, false);
    Tap("Button_Skip"); // sells the other card's mission
    RunFor(0.4);
    EXPECT_EQ(Earned(), std::pair(150, 60));
    EXPECT_EQ(Missions(), "Jumps20 Enemies15 ");
    const std::vector<VisibleButton> buttons = VisibleButtons();
    const glm::vec2 price = std::ranges::find(buttons, "Button_Skip", &VisibleButton::Name)->Center;
    TapAt(price); // a second tap, before the player can have seen the new buttons
    EXPECT_EQ(PlayerState::Instance()->KorrinRings(), 20);
    RunFor(0.8);
    EXPECT_TRUE(IsVisible("continue"));

    // The same after a purchase, whose animation ends with the price of the next mission.
    TapAt(price);
    const int32_t rings = PlayerState::Instance()->KorrinRings();
    EXPECT_LT(rings, 20);
    for (int tap = 0; tap < 3; ++tap) {
        RunFor(0.15);
        TapAt(price);
    }
    EXPECT_EQ(Missions(), "Orbs60 Enemies15 ");
    EXPECT_EQ(PlayerState::Instance()->KorrinRings(), rings);
    RunFor(1);
    SetPremiumRings(20);
    TapAt(price);
    EXPECT_LT(PlayerState::Instance()->KorrinRings(), 20);
}

// The moments lie before the claim, between the claim and the swap, in the swap, and after it.
TEST_F(MissionBoxes, LosePayOrRepeatNothingWhenThePlayerLeavesEarly) {
    StartRunOnTheChains();
    int32_t runs = 0;
    for (const double moment : {0.5, 2.5, 4.4, 5.5}) {
        const std::string before = Missions();
        const auto earned = Earned();
        OpenThePrizes(true, false);
        const auto due = Earned();
        EXPECT_GT(due.second, earned.second);
        RunFor(moment);
        if (++runs % 2) {
            Back();
            WaitForPages();
            EXPECT_EQ(Page(), MenuPageIdentifier::landing) << moment;
        } else {
            RestartAfterKill();
        }
        EXPECT_EQ(Earned(), due) << moment;
        EXPECT_NE(Missions(), before) << moment;
        EXPECT_EQ(Missions().find('!'), std::string::npos) << moment;
        StartRun();
    }
}

TEST_F(MissionBoxes, OpenEveryBoxOfThePrize) {
    StartRunOnTheChains(4);
    OpenThePrizes(true, false);
    EXPECT_EQ(PlayerState::Instance()->LocalInboxItems.size(), 3u); // two boxes and the XP
    RunFor(4);
    EXPECT_TRUE(PlayerState::Instance()->LocalInboxItems.empty());
}

TEST_F(MissionBoxes, ShowNoExperienceAtTheEndOfTheLadder) {
    for (const int32_t xp : {StartingXP(), ProgressLadderManager::GetMaxXP()}) {
        StartRunOnTheChains();
        PlayerStateWriter writer("Test");
        writer.PlayerState.SetXP(xp);
        writer.PlayerState.SetProgressLadderAnimatedXPAmount(xp);
        writer.Dispose();
        OpenThePrizes(true, true);
        bool hasShownXP = false;
        while (!IsVisible("continue")) {
            hasShownXP |= IsVisible("xp");
            RunFrame();
        }
        EXPECT_EQ(hasShownXP, xp == StartingXP());
        EXPECT_TRUE(PlayerState::Instance()->LocalInboxItems.empty()); // the XP is claimed all the same
        TapAndWait("continue");
    }
}

TEST_F(MissionBoxes, PutACompletedMissionBelowTheHeading) {
    StartRunOnTheChains();
    OpenThePrizes(false, true);
    EXPECT_TRUE(Shows("任务完成！|单局变换跑道30次|")) << ScreenText();
}

TEST_F(MissionBoxes, TheStampHidesNoWords) {
    StartRunOnTheChains(0, 3);
    SetProgress(false, 250);
    RunFor(0.1);
    TapAndWait("pause");
    RunFor(0.5);
    EXPECT_TRUE(IsVisible("stamp"));
    EXPECT_EQ(FindTextsBehind("stamp"), std::vector<std::string>());
    Tap("resume");
    RunUntil([] { return !PauseSystem::IsGamePaused(); });

    OpenThePrizes(false, true);
    RunFor(2.5);
    EXPECT_TRUE(Card("missionB").FindDescendant("stamp")->IsActiveInHierarchy());
    EXPECT_EQ(FindTextsBehind("stamp"), std::vector<std::string>());
}

TEST_F(MissionBoxes, SellTheCompletionOfAMissionOnce) {
    StartRunOnTheChains(1, 1); // 300 rings and 15 enemies, over several runs
    SetProgress(false, 10);
    OpenThePrizes(true, false);
    const Object& card = Card("missionB");
    const Object& button = *card.FindChild("Button_Skip");
    EXPECT_TRUE(button.IsActiveInHierarchy());
    EXPECT_EQ(TextOf(button, "price"), "8");

    auto& box = *card.Get<MissionBox>();
    box.OnSkipMission();
    box.OnSkipMission();
    EXPECT_EQ(PlayerState::Instance()->KorrinRings(), 12);
    EXPECT_FALSE(button.IsActiveInHierarchy());
    EXPECT_EQ(TextOf(card, "percent"), "100%");
    RunFor(6);
    EXPECT_EQ(Earned(), std::pair(300, 120));
    EXPECT_TRUE(PlayerState::Instance()->LocalInboxItems.empty());
    EXPECT_EQ(Missions(), "Jumps20 Rolls15 ");
    EXPECT_TRUE(button.IsActiveInHierarchy());

    box.OnSkipMission();
    TapAndWait("continue");
    EXPECT_NE(Missions().find("Jumps20 "), std::string::npos);
    EXPECT_EQ(Missions().find("Rolls15"), std::string::npos);
}

// Nobody has to complete a mission to get past one that is too hard.
TEST_F(MissionBoxes, AreOnSaleFromTheLandingPage) {
    StartRunOnTheChains(1, 0);
    PauseSystem::Instance()->RequestQuit();
    WaitForResults();
    TapAndWait("continue");
    BackAndWait(); // declines the reminders
    ASSERT_EQ(Page(), MenuPageIdentifier::landing);
    SoundLog sounds;
    Tap("goals");
    for (int tap = 0; tap < 3; ++tap) { // impatient taps on what will be a price
        RunFor(0.2);
        TapAt({503, 543});
    }
    EXPECT_EQ(Page(), MenuPageIdentifier::mission_prize);
    EXPECT_TRUE(Shows("下一个目标")) << ScreenText();
    EXPECT_EQ(std::ranges::count(sounds.Take(), "sounds/interface/new_record"), 0);
    EXPECT_EQ(PlayerState::Instance()->KorrinRings(), 20);

    RunUntil([] { return IsVisible("continue"); }, 3);
    RunFor(1);
    Tap("Button_Skip");
    EXPECT_EQ(PlayerState::Instance()->KorrinRings(), 8);
    RunFor(6);
    EXPECT_EQ(Earned(), std::pair(150, 60));
    EXPECT_TRUE(PlayerState::Instance()->LocalInboxItems.empty());
    EXPECT_EQ(Missions(), "Rings300 Enemies15 ");
    TapAndWait("continue");
    EXPECT_EQ(Page(), MenuPageIdentifier::landing);
    EXPECT_TRUE(Shows("|收集300个金环|0%|打倒15个敌人|0%|")) << ScreenText();

    StartRun();
    EXPECT_EQ(Missions(), "Rings300 Enemies15 ");
    for (const bool isChainA : {true, false})
        EXPECT_TRUE(Manager().GetCurrentMission(isChainA)->Owner().IsActive());
}

TEST_F(MissionBoxes, KeepTheRunGoingIfAPurchaseEndsAfterThePageHasClosed) {
    StartRunOnTheChains(1, 1);
    TapAndWait("pause");
    PlayerStateWriter writer("Test"); // purchases wait for open transactions
    Card("missionA").Get<MissionBox>()->OnSkipMission();
    Tap("resume");
    RunUntil([] { return !PauseSystem::IsGamePaused(); });
    EXPECT_EQ(Missions(), "Rings300 Enemies15 ");
    writer.Dispose();
    RunFor(0.1);
    EXPECT_EQ(Missions(), "Jumps20 Enemies15 ");
    EXPECT_EQ(PlayerState::Instance()->KorrinRings(), 8);
    EXPECT_TRUE(Manager().GetCurrentMission(false)->Owner().IsActive());
}

TEST_F(MissionBoxes, AskForMoreRingsBeforeASkip) {
    StartRunOnTheChains();
    OpenThePrizes(true, false);
    SetPremiumRings(1);
    Card("missionB").Get<MissionBox>()->OnSkipMission();
    WaitForPages();
    EXPECT_TRUE(IsVisible("cancel"));
    EXPECT_EQ(PlayerState::Instance()->KorrinRings(), 1);
    EXPECT_FALSE(Manager().GetCurrentMission(false)->IsComplete());
}

TEST_F(MissionBoxes, ThePausePageShowsTheProgressAndKeepsIt) {
    StartRunOnTheChains(1, 1);
    for (const auto& [progress, percent] : {std::pair(150, "50%"), {298, "99%"}, {299, "99%"}}) {
        SetProgress(true, progress);
        TapAndWait("pause");
        EXPECT_EQ(TextOf(Card("missionA"), "percent"), percent);
        EXPECT_EQ(TextOf(Card("missionB"), "percent"), "0%");
        EXPECT_FALSE(IsVisible("stamp"));
        Tap("resume");
        RunUntil([] { return !PauseSystem::IsGamePaused(); });
        EXPECT_EQ(Manager().GetCurrentMission(true)->m_progress, progress);
    }
    SetProgress(true, 300);
    RunFor(0.1);
    TapAndWait("pause");
    EXPECT_EQ(TextOf(Card("missionA"), "percent"), "100%");
    EXPECT_TRUE(IsVisible("stamp"));
    EXPECT_EQ(CountAllocations(0.5), 0);
}

TEST_F(MissionBoxes, ShowThePictureOfThePrize) {
    StartRunOnTheChains();
    for (const auto& [mission, picture] : {std::pair(0, "goldPrize"), {4, "boxPrize"}, {5, "korrinPrize"}}) {
        PlayerStateWriter writer("Test");
        writer.PlayerState.SetChainAMission(mission);
        writer.Dispose();
        Manager().UpdateIndicies(3);
        TapAndWait("pause");
        for (const char* name : {"goldPrize", "boxPrize", "korrinPrize", "spritePrize"})
            EXPECT_EQ(Card("missionA").FindDescendant(name)->Get<Image>()->IsEnabled(),
                      name == std::string(picture))
                << name;
        Tap("resume");
        RunUntil([] { return !PauseSystem::IsGamePaused(); });
    }
}

class MissionWidgets : public GameTest {};

TEST_F(MissionWidgets, OnTheLandingPageFollowADownloadedProfile) {
    Start();
    TapAndWait("start");
    const auto description = [](bool isChainA) {
        return MissionManager::Instance()->GetCurrentMission(isChainA)->Description();
    };
    EXPECT_TRUE(Shows("|" + description(true) + "|0%|")) << ScreenText();

    PlayerState stored;
    PlayerStateDictionary::ToPlayerState(PlayerStateDictionary::FromPlayerState(*PlayerState::Instance()),
                                         stored);
    stored.FTUEMission = -1; // the tutorial's missions are complete
    stored.ChainAMission = 2;
    PlayerState::Submit(PlayerStateDictionary::FromPlayerState(stored));
    RunFor(0.1);
    EXPECT_TRUE(Shows("|" + description(true) + "|0%|" + description(false) + "|0%|")) << ScreenText();
}

TEST_F(MissionWidgets, AgreeOnTheProgressOfEveryMission) {
    Start();
    TapAndWait("start");
    int missions = 0;
    for (Mission* mission : Scenes::FindAll<Mission>(Object::Include::Inactive)) {
        if (mission->m_IsFTUEMission) continue;
        SCOPED_TRACE(mission->Description());
        ++missions;
        PlayerStateWriter writer("Test");
        writer.PlayerState.SetFTUEMission(-1);
        mission->m_IsChainA ? writer.PlayerState.SetChainAMission(mission->m_ID)
                            : writer.PlayerState.SetChainBMission(mission->m_ID);
        writer.Dispose();
        MissionManager::Instance()->UpdateIndicies(3);
        Object& line = *Scenes::FindObject(mission->m_IsChainA ? "goalA" : "goalB");
        auto& box = *line.Get<SimpleMissionBox>();
        box.Refresh(true);
        const int64_t goal = mission->m_NumericalTarget;
        const std::string words = line.FindDescendant("goal")->Get<Text>()->text;
        EXPECT_TRUE(goal == 1 || words.find(ToText(goal, ",")) != std::string::npos);
        for (const int64_t progress : {int64_t{0}, goal / 2, goal - 1, goal}) {
            mission->m_progress = progress;
            box.Refresh(false);
            const float bar = line.FindDescendant("bar")->Get<Image>()->fillAmount * 100;
            const std::string number = line.FindDescendant("percent")->Get<Text>()->text;
            EXPECT_NEAR(std::stof(number), bar, 1) << progress;
        }
        mission->m_progress = 0;
    }
    EXPECT_GT(missions, 30);
}

TEST_F(MissionWidgets, RoundTheProgressAndCountTheBoxes) {
    ReplaceData("scenes/s_missions.xml", R"(<scene><object name="Missions"><MissionManager/>
        <object name="goal"><Mission m_NumericalTarget="800" m_InOneRun="false"/>
            <Reward m_productId="GoldBox" m_integer="3"/></object>
        <object name="next"><Mission m_NumericalTarget="1" m_ID="1"/>
            <Reward m_productId="GoldRing" m_integer="150"/></object></object></scene>)");
    ReplaceData("scenes/pages/s_menu_leaderboards.xml", R"(<page kind="Menu" id="leaderboards">
        <group name="box"><SimpleMissionBox m_progressBar="boxBar" m_progressPercent="percent"/></group>
        <image name="boxBar" rect="center 0 0 100 20"/><text name="percent" rect="center 0 50 100 40"/>
        <image name="prize" rect="center 0 0 90 90"><MissionRewardIcon m_boxTag="tag"/></image>
        <group rect="center 0 90 100 40">
            <group name="tag" rect="fill" active="false"><text name="boxes" rect="fill"/></group></group>
        </page>)");
    Start();
    MenuSystem::Instance()->MoveToPage(MenuPageIdentifier::leaderboards);
    WaitForPages();
    EXPECT_TRUE(IsVisible("boxes"));
    Mission& mission = *MissionManager::Instance()->GetCurrentMission(true);
    for (const auto& [progress, percent] :
         {std::pair(100, "12%|x3|"), {797, "100%|x3|"}, {300, "38%|x3|"}, {1000, "100%|x3|"}}) {
        mission.m_progress = progress;
        Scenes::FindFirst<SimpleMissionBox>()->Refresh(false);
        EXPECT_EQ(ScreenText(), percent);
        EXPECT_EQ(Scenes::FindObject("boxBar")->Get<Image>()->fillAmount, static_cast<float>(progress) / 800);
    }

    PlayerStateWriter writer("Test");
    writer.PlayerState.SetChainAMission(1);
    writer.Dispose();
    MissionManager::Instance()->UpdateIndicies(3);
    Scenes::FindFirst<MissionRewardIcon>()->Setup();
    EXPECT_FALSE(IsVisible("boxes")); // the next prize is no box
}

} // namespace
