#include "platform/data/StyleSheet.h"
#include "platform/files/Files.h"
#include "platform/interface/Image.h"
#include "platform/interface/Rectangle.h"
#include "platform/interface/Text.h"
#include "platform/objects/Scene.h"
#include "platform/window/Screen.h"
#include "profile/PlayerStateDictionary.h"
#include "profile/PlayerStateManager.h"
#include "profile/PlayerStateWriter.h"
#include "profile/characters/CharacterAbilityLevels.h"
#include "profile/characters/CharacterUnLocks.h"
#include "profile/ladder/ProgressLadderManager.h"
#include "runner/character/Team.h"
#include "screens/team/CharacterSelectPage.h"
#include "screens/team/CharacterSelectedInfo.h"
#include "screens/team/CharacterUnlockCostsBinding.h"
#include "tests/GameTest.h"
#include "ui/carousel/Carousel.h"
#include "ui/effects/Gradient.h"
#include "ui/stacks/DialogSystem.h"
#include "ui/stacks/MenuSystem.h"
#include "ui/widgets/TeamColouriser.h"

namespace {

using namespace Zephrun;
using enum CharacterDefines::Type;
using Slots = CharacterSelectPage::Slots;

class TeamBuilder : public GameTest {
protected:
    // The dialogs are replaced by empty ones.
    TeamBuilder() {
        for (const std::string dialog : {"character_select_info", "character_locked_info", "upgrade_confirm"})
            ReplaceData("scenes/pages/s_dialog_" + dialog + ".xml",
                        "<page kind='Dialog' id='" + dialog + "'><text text='" + dialog + "'/></page>");
        SetSetting("gameServer.host", "none"); // an upload would take the transactions from the list
        Start();
    }

    // Opens the page from the landing page, with these characters in the player's slots.
    void Open(const Slots& team, int32_t slot) {
        {
            PlayerStateWriter writer("Test");
            for (const Courier character : team) CharacterUnLocks::UnLock(character, writer);
        }
        SetTeam(team[0], team[1], team[2]);
        if (MenuSystem::Instance()->CurrentPageID() == MenuPageIdentifier::splash) TapAndWait("start");
        constexpr std::string_view names[] = {"left", "centre", "right"};
        TapAndWait(names[slot]);
    }
    static void Grant(std::string_view product, int32_t quantity) {
        PlayerStateWriter writer("Test");
        Vendor::RewardContent(Vendor::RewardContext(product, quantity), writer, nullptr, "Test");
    }

    static CharacterSelectPage& Page() { return *CharacterSelectPage::Instance(); }
    static Slots OnPage() {
        return {Page().GetCharacterInSlot(0), Page().GetCharacterInSlot(1), Page().GetCharacterInSlot(2)};
    }
    static Slots Stored() {
        const PlayerState& profile = *PlayerState::Instance();
        return {profile.GetCharacterSlot(0), profile.GetCharacterSlot(1), profile.GetCharacterSlot(2)};
    }
    static Carousel& Tiles() { return *Scenes::FindFirst<Carousel>(); }
    // The name on the tile in the middle of the screen, or nothing if no tile is exactly there.
    static std::string MiddleTile() {
        for (const Ref<Object>& tile : Tiles().CarouselElements) {
            if (std::abs(tile->LocalPosition().x) < 0.1f)
                return tile->FindDescendant("name")->Get<Text>()->text;
        }
        return "";
    }
    static std::string TextOf(std::string_view name) {
        return Page().Owner().FindDescendant(name)->Get<Text>()->text;
    }
};

TEST_F(TeamBuilder, ATappedCharacterSwapsOrJoinsTheCurrentSlot) {
    const struct {
        Slots Before;
        int32_t Slot;
        Courier Tapped;
        Slots After;
    } cases[] = {
        {{Velko, Fenlo, Brakka}, 0, Brakka, {Brakka, Fenlo, Velko}}, // members swap
        {{Velko, None, Brakka}, 1, Velko, {Velko, None, Brakka}},   // a member does not move to an empty slot
        {{Velko, Fenlo, None}, 0, Pella, {Pella, Fenlo, Velko}},    // the displaced one takes the empty slot
        {{Velko, Fenlo, Brakka}, 1, Pella, {Velko, Pella, Brakka}}, // or leaves the team
        {{None, Velko, None}, 2, Fenlo, {None, Velko, Fenlo}},
    };
    for (const auto& [before, slot, tapped, after] : cases) {
        SCOPED_TRACE(EnumName(tapped));
        Open(before, slot);
        EXPECT_EQ(OnPage(), before);
        {
            PlayerStateWriter writer("Test");
            CharacterUnLocks::UnLock(tapped, writer);
        }
        Page().AddToCurrentSlot(tapped);
        EXPECT_EQ(OnPage(), after);
        EXPECT_EQ(Stored(), before);
        BackAndWait();
        EXPECT_EQ(Stored(), after);
    }
}

TEST_F(TeamBuilder, ATileLeadsToTheDialogThatFits) {
    Grant(Vendor::ProductNames::XPProductName, 1);
    Open({None, Velko, None}, 0);
    const int32_t level = PlayerState::Instance()->GetXPLevel();
    TeamSwapCharacterInformation& fenlo = *CharacterDefines::GetCharacterInfo(Fenlo);
    const int32_t original = fenlo.m_unlocksAtLevel;
    for (const auto& [unlocksAt, dialog] :
         {std::pair{level, "character_select_info|"}, {level + 1, "character_locked_info|"}}) {
        fenlo.m_unlocksAtLevel = unlocksAt;
        TapAndWait("fenloTile");
        EXPECT_TRUE(ScreenText().ends_with(dialog)) << ScreenText();
        DialogSystem::Instance()->CloseCurrentPage();
        WaitForPages();
    }
    fenlo.m_unlocksAtLevel = original;
    EXPECT_EQ(OnPage(), (Slots{None, Velko, None}));
}

TEST_F(TeamBuilder, DiscardingReturnsToTheStoredTeamAndLeaves) {
    Open({Fenlo, Velko, None}, 1);
    Page().AddToCurrentSlot(Fenlo);
    EXPECT_EQ(OnPage(), (Slots{Velko, Fenlo, None}));
    Page().DialogGeneralInformationConfirm();
    WaitForPages();
    EXPECT_EQ(MenuSystem::Instance()->CurrentPageID(), MenuPageIdentifier::landing);
    EXPECT_EQ(Stored(), (Slots{Fenlo, Velko, None}));
}

TEST_F(TeamBuilder, EachHideRecordsOneTransaction) {
    Open({None, Velko, None}, 1);
    const auto count = [] { return PlayerStateManager::Instance()->PlayerStateDataTransactions().size(); };
    const std::size_t before = count();
    BackAndWait();
    EXPECT_EQ(count(), before + 1);
}

TEST_F(TeamBuilder, TheTeamIsStoredWhenTheGameIsSuspendedOrEnds) {
    Open({Fenlo, Velko, None}, 1);
    Page().AddToCurrentSlot(Fenlo);
    SetHidden(true);
    RunFrame();
    EXPECT_EQ(Stored(), (Slots{Velko, Fenlo, None}));
    SetHidden(false);
    RunFrame();
    Page().AddToCurrentSlot(Velko);
    Restart();
    EXPECT_EQ(Stored(), (Slots{Fenlo, Velko, None}));
}

TEST_F(TeamBuilder, FollowsADownloadThatReplacesTheTeam) {
    Open({None, Velko, None}, 1);
    const PlayerStateDictionary earlier = PlayerStateDictionary::FromPlayerState(*PlayerState::Instance());
    BackAndWait();
    Open({Fenlo, Velko, Brakka}, 2);
    PlayerState::Submit(earlier);
    EXPECT_EQ(OnPage(), (Slots{None, Velko, None}));
    BackAndWait();
    EXPECT_EQ(Stored(), (Slots{None, Velko, None}));
}

TEST_F(TeamBuilder, TheDetailsFollowTheCharacterAndItsLevel) {
    Open({None, Velko, None}, 0);
    EXPECT_FALSE(IsVisible("ability"));
    TapAndWait("place1");
    EXPECT_TRUE(IsVisible("ability"));
    EXPECT_EQ(Page().Owner().GetInSubtree<TeamColouriserGradient>()->Get<Gradient>()->EndColour(),
              StyleSheet::GetColor("velkoSuit"));
    const struct {
        int32_t Level;
        int Pips;
        int Leaves;
        std::string Bonus, Next;
    } cases[] = {
        {0, 1, 0, "距离得分 +10%", "下一级：+20%"}, {3, 4, 0, "距离得分 +40%", "下一级：+60%"},
        {4, 0, 0, "距离得分 +60%", "下一级：+70%"}, {5, 1, 0, "距离得分 +70%", "下一级：+80%"},
        {6, 2, 1, "距离得分 +80%", "下一级：+90%"}, {11, 2, 2, "距离得分 +140%", "下一级：+150%"},
        {14, 5, 2, "距离得分 +180%", ""},
    };
    for (const auto& [level, pips, leaves, bonus, next] : cases) {
        SCOPED_TRACE(level);
        {
            PlayerStateWriter writer("Test");
            writer.PlayerState.SetCharacterState(Velko, {.UpgradableLevel = level});
        }
        Page().UpgradeConfirmed();
        RunFrame();
        const auto visible = [](const std::string& name, int last) {
            int number = 0;
            for (int i = 1; i <= last; ++i) number += IsVisible(name + std::to_string(i));
            return number;
        };
        EXPECT_EQ(visible("pip", 5), pips);
        const auto isGreen = [](const char* leaf) {
            return Page().Owner().FindDescendant(leaf)->Get<Image>()->color == StyleSheet::GetColor("mint");
        };
        EXPECT_EQ(isGreen("leaf1") + isGreen("leaf2"), leaves);
        EXPECT_EQ(TextOf("bonus"), bonus);
        EXPECT_EQ(TextOf("next"), next);
        EXPECT_EQ(IsVisible("upgrade"), level < 14);
    }
}

TEST_F(TeamBuilder, TheCarouselFitsEveryWindowAndWrapsAround) {
    Open({Fenlo, Velko, None}, 0);
    RunFor(0.5);
    EXPECT_EQ(MiddleTile(), "芬洛");
    TapAndWait("place1");
    RunFor(0.5);
    EXPECT_EQ(MiddleTile(), "维可");
    for (const glm::ivec2 size : {glm::ivec2(1600, 900), {400, 900}, {1440, 2560}}) {
        SCOPED_TRACE(size.x);
        Screen::Set(size);
        RunFor(0.1);
        EXPECT_EQ(MiddleTile(), "维可");
        // With the middle of the ring at 0, the tiles must reach past both edges of the screen.
        std::vector<float> places;
        for (const Ref<Object>& tile : Tiles().CarouselElements) places.push_back(tile->LocalPosition().x);
        std::ranges::sort(places);
        const float step = (places.back() - places.front()) / 6;
        const float width = Page().Get<Rectangle>()->Size().x;
        EXPECT_GE(step, 150);
        EXPECT_GE(places.back() + step / 2, width / 2);
        for (int i = 1; i < 7; ++i) EXPECT_NEAR(places[i] - places[i - 1], step, 0.1f);
    }

    // 100 units, here 200 pixels, move the tiles by a tenth of the screen's height.
    const Object& velko = *Tiles().GetElement(0);
    Press("velkoTile");
    for (const int steps : {1, 2}) { // at a steady speed
        Move({-200 * steps, 0});
        EXPECT_NEAR(velko.LocalPosition().x, -128 * steps, 0.1f);
    }
    Move({-1200, 0});
    EXPECT_GT(velko.LocalPosition().x, 0) << "it has come round to the other side";
    Lift();
    const float released = velko.LocalPosition().x;
    RunFrame();
    EXPECT_NE(velko.LocalPosition().x, released) << "the tiles coast";
    RunFor(4);
    const float resting = velko.LocalPosition().x;
    RunFrame();
    EXPECT_EQ(velko.LocalPosition().x, resting);
}

TEST_F(TeamBuilder, TheXpOfAnEvolutionUnlocksTiles) {
    Grant(Vendor::ProductNames::KorrinRingProductName, 15);
    {
        PlayerStateWriter writer("Test");
        writer.PlayerState.SetCharacterState(Velko, {.UpgradableLevel = 3});
    }
    Open({None, Velko, None}, 1);
    Grant(Vendor::ProductNames::XPProductName,
          ProgressLadderManager::GetStartOfLevel(4) - 1); // Brakka's level
    const auto* tile = Scenes::FindObject("brakkaTile")->GetInSubtree<CharacterUnlockCostsBinding>();
    EXPECT_TRUE(tile->GetIsLocked());
    Page().UpgradeAbilityLevel();
    RunFor(0.1);
    EXPECT_FALSE(tile->GetIsLocked());
}

TEST_F(TeamBuilder, AnImpatientBuyerPaysOnce) {
    Grant(Vendor::ProductNames::KorrinRingProductName, 400);
    Grant(Vendor::ProductNames::GoldRingProductName, 1000);
    Open({None, Velko, None}, 1);
    {
        const PlayerStateWriter writer("Busy"); // the purchases have to wait for it
        for (int tap = 0; tap < 2; ++tap) Page().UpgradeAbilityLevel();
        Page().CurrentCharacterSlotChanged(2);
        for (int tap = 0; tap < 2; ++tap) CharacterUnLocks::PurchaseCharacter(Crocan, false);
        RunFrame();
        EXPECT_FALSE(CharacterUnLocks::GetIsUnlocked(Crocan));
    }
    RunFor(0.1);
    EXPECT_EQ(OnPage(), (Slots{None, Velko, Crocan}));
    EXPECT_EQ(PlayerState::Instance()->KorrinRings(), 400 - 160);
    EXPECT_EQ(CharacterAbilityLevels::Instance()->GetUpgradableLevel(Velko), 1);
    EXPECT_EQ(PlayerState::Instance()->Rings, 1000 - 100);
    WaitForPages();
    EXPECT_TRUE(ScreenText().ends_with("|upgrade_confirm|"));
}

TEST_F(TeamBuilder, TapsForGoldNeverPayAPriceInPremiumRings) {
    Grant(Vendor::ProductNames::KorrinRingProductName, 100);
    Grant(Vendor::ProductNames::GoldRingProductName, 600);
    Open({None, Velko, None}, 1);
    {
        PlayerStateWriter writer("Test");
        writer.PlayerState.SetCharacterState(Velko,
                                             {.UpgradableLevel = 2}); // the level after the next costs 15
    }
    Page().UpgradeConfirmed();
    RunFor(0.5);
    const std::vector<VisibleButton> buttons = VisibleButtons();
    const glm::vec2 button = std::ranges::find(buttons, "upgrade", &VisibleButton::Name)->Center;
    for (const double pause : {0.0, 0.0, 0.7, 0.7, 0.7}) {
        TapAt(button);
        RunFor(pause);
    }
    EXPECT_EQ(CharacterAbilityLevels::Instance()->GetUpgradableLevel(Velko), 3);
    EXPECT_EQ(PlayerState::Instance()->KorrinRings(), 100);
}

TEST_F(TeamBuilder, AQuietFrameAllocatesNothing) {
    Open({Umbrik, Velko, Crocan}, 1);
    RunFor(6); // after its second attempt to log in, the game waits for 30 s
    EXPECT_EQ(CountAllocations(3), 0);
}

// The real dialogs, and only touches.
class TeamStory : public GameTest {
protected:
    void Buy(std::string_view tile) {
        TapAndWait(tile);
        TapAndWait("buy");
        CloseReveal();
    }
    void CloseReveal() {
        ASSERT_FALSE(DialogSystem::Instance()->Empty());
        TapAndWait("close");
        EXPECT_TRUE(DialogSystem::Instance()->Empty());
    }
    static Slots StoredTeam() {
        const PlayerState& profile = *PlayerState::Instance();
        return {profile.GetCharacterSlot(0), profile.GetCharacterSlot(1), profile.GetCharacterSlot(2)};
    }
};

TEST_F(TeamStory, TheCarouselUnlocksAFreeCharacter) {
    std::string products = Files::ReadText(SOURCE_FOLDER "/data/scenes/s_vendor.xml").value();
    const std::string price = R"(m_cost="160")"; // Crocan's
    products.replace(products.find(price), price.size(), R"(m_cost="0")");
    ReplaceData("scenes/s_vendor.xml", products);
    Start();
    TapAndWait("start");
    EXPECT_FALSE(CharacterUnLocks::GetIsUnlocked(Crocan));
    TapAndWait("left");
    EXPECT_TRUE(CharacterUnLocks::GetIsUnlocked(Crocan));
    TapAndWait("crocanTile");
    TapAndWait("back");
    EXPECT_EQ(StoredTeam(), (Slots{Crocan, Velko, None}));
}

TEST_F(TeamStory, ANewPlayerBuildsATeamAndRunsWithIt) {
    Screen::Set({720, 1280});
    Start();
    {
        PlayerStateWriter writer("Test");
        for (const auto& [product, quantity] : {std::pair{Vendor::ProductNames::KorrinRingProductName, 500},
                                                {Vendor::ProductNames::GoldRingProductName, 300000}})
            Vendor::RewardContent(Vendor::RewardContext(product, quantity), writer, nullptr, "Test");
    }
    TapAndWait("start");
    TapAndWait("left");
    Buy("crocanTile");
    TapAndWait("place2");
    Buy("umbrikTile");
    TapAndWait("place1");
    RunFor(0.5);
    TapAndWait("umbrikTile"); // swaps with Velko
    const CharacterAbilityLevels& levels = *CharacterAbilityLevels::Instance();
    for (int32_t level = 1; level < levels.GetNumUpgradeLevels(Umbrik); ++level) {
        RunUntil([] { return IsVisible("upgrade"); });
        const bool isEvolution = level == 4 || level == 9 || level == 14;
        TapAndWait("upgrade");
        if (isEvolution) TapAndWait("upgrade"); // in the dialog
        EXPECT_EQ(levels.GetUpgradableLevel(Umbrik), level);
        if (level == 1 || isEvolution) CloseReveal();
    }
    EXPECT_EQ(PlayerState::Instance()->KorrinRings(), 500 - 160 - 200 - 135);
    EXPECT_EQ(PlayerState::Instance()->Rings, 300000 - 150250);

    const Slots team{Crocan, Umbrik, Velko};
    {
        // The evolutions gave XP, whose levels would be shown on the way to the landing page.
        PlayerStateWriter writer("Test");
        writer.PlayerState.SetProgressLadderAnimatedXPAmount(PlayerState::Instance()->XP);
    }
    TapAndWait("back");
    EXPECT_EQ(StoredTeam(), team);
    for (const char* gear : {"wrench", "crescent", "fourBlades"}) EXPECT_TRUE(IsVisible(gear)) << gear;
    StartRun();
    for (int32_t lane = 0; lane < 3; ++lane)
        EXPECT_EQ(Team::Instance()->GetCharacterType(static_cast<TrackPiece::Lane>(lane)), team[lane]);
    Restart();
    EXPECT_EQ(StoredTeam(), team);
}

} // namespace
