#include "platform/interface/Rectangle.h"
#include "platform/interface/Text.h"
#include "platform/objects/Scene.h"
#include "platform/window/Screen.h"
#include "profile/PlayerStateManager.h"
#include "profile/PlayerStateWriter.h"
#include "profile/characters/CharacterAbilityLevels.h"
#include "profile/characters/CharacterUnLocks.h"
#include "runner/character/Team.h"
#include "screens/team/CharacterSelectPage.h"
#include "screens/team/CharacterSelectedInfo.h"
#include "tests/GameTest.h"
#include "ui/carousel/Carousel.h"
#include "ui/stacks/DialogSystem.h"
#include "ui/stacks/MenuSystem.h"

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
        Start();
    }

    void TapAndWait(std::string_view name) {
        Tap(name);
        WaitForPages();
    }
    void BackAndWait() {
        Back();
        WaitForPages();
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
            if (std::abs(tile->LocalPosition().x) < 0.1f) return tile->FindDescendant("name")->Get<Text>()->text;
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
        {{Velko, None, Brakka}, 1, Velko, {Velko, None, Brakka}},    // a member does not move to an empty slot
        {{Velko, Fenlo, None}, 0, Pella, {Pella, Fenlo, Velko}},     // the displaced one takes the empty slot
        {{Velko, Fenlo, Brakka}, 1, Pella, {Velko, Pella, Brakka}},  // or leaves the team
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

TEST_F(TeamBuilder, TheWholeStory) {
    Grant(Vendor::ProductNames::KorrinRingProductName, 400);
    Grant(Vendor::ProductNames::GoldRingProductName, 300000);
    TapAndWait("start");
    TapAndWait("left");
    EXPECT_TRUE(IsVisible("hint"));
}

} // namespace
