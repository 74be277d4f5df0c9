#include "platform/files/Files.h"
#include "platform/interface/Image.h"
#include "platform/interface/Text.h"
#include "platform/maths/Rotations.h"
#include "platform/objects/Scene.h"
#include "platform/text/Unicode.h"
#include "platform/world/MeshRenderer.h"
#include "platform/world/Model.h"
#include "profile/PlayerState.h"
#include "profile/PlayerStateDictionary.h"
#include "runner/character/Character.h"
#include "runner/character/CharacterLoader.h"
#include "runner/character/TeamSwapCharacterInformation.h"
#include "screens/team/BonusPercentage.h"
#include "screens/team/CharacterSlotSpecificContent.h"
#include "screens/team/CharacterUnlockCostsBinding.h"
#include "screens/team/TeamSwapInformation.h"
#include "shell/text/LanguageStringIdentifier.h"
#include "tests/GameTest.h"
#include "ui/loading/GuiPageRegistry.h"
#include "ui/stacks/OverlaySystem.h"

namespace {

using namespace Zephrun;
using enum CharacterDefines::Type;

class CharacterContent : public GameTest {
protected:
    // Opens an overlay with this content, for the team Fenlo, Velko, Pella.
    void Show(const std::string& content) {
        ReplaceData("scenes/pages/s_overlay_banner.xml",
                    "<page kind='Overlay' id='banner'><TeamSwapInformation/>" + content + "</page>");
        Start();
        SetTeam(Fenlo, Velko, Pella);
        OverlaySystem::Instance()->ShowPage(OverlayPageIdentifier::banner);
        WaitForPages();
    }
    static Object& Page() {
        return GuiPageRegistry::Instance()
            ->GetGuiPageIfLoaded<OverlayPage>(OverlayPageIdentifier::banner)
            ->Owner();
    }
    template <class T>
    static T& Find(std::string_view name) {
        return *Page().FindDescendant(name)->Get<T>();
    }
    static void Change(int32_t slot, Courier character) {
        TeamSwapInformation::UpdateTeam(slot, character);
        Page().SendToSubtree("OnCharacterChange");
    }
    // The names of the object's active children.
    static std::string ActiveIn(std::string_view name) {
        std::string names;
        for (const auto& child : Page().FindDescendant(name)->Children()) {
            if (child->IsActive()) names += child->Name();
        }
        return names;
    }
};

TEST_F(CharacterContent, TheTeamViewReadsItsSlotsAndHasDefaultsForEmptyOnes) {
    Show("");
    const auto& view = *Page().Get<TeamSwapInformation>();
    EXPECT_EQ(view.Slot0_Name(), LanguageStringIdentifier::NAME_FENLO) << "filled from the profile";
    EXPECT_EQ(view.Slot2_GradientEndColor(), Color::Rgb(0xDD66A1));
    EXPECT_EQ(view.Slot1_Level(), 1);
    EXPECT_TRUE(TeamSwapInformation::IsInitialised());
    TeamSwapInformation::SelectedSlot(2);
    EXPECT_EQ(view.Selected_Character(), Pella);

    TeamSwapInformation::UpdateTeam(2, None);
    EXPECT_FALSE(TeamSwapInformation::IsInitialised());
    EXPECT_FALSE(view.Slot2_Active());
    EXPECT_EQ(view.Selected_Character(), None);
    EXPECT_EQ(view.Selected_Name(), LanguageStringIdentifier::NAME_VELKO);
    EXPECT_EQ(view.Selected_GradientStart(), Color::Rgb(0x000000));
    EXPECT_EQ(view.Selected_Level(), 0);
    EXPECT_FALSE(view.Selected_Image());
    EXPECT_EQ(view.Slot2_MultiplierValue(), "+0%");
}

TEST(BonusPercentageText, HasNoRoundingNoise) {
    for (const auto& [multiplier, text] :
         {std::pair{1.0f, "+0%"}, {1.05f, "+5%"}, {1.125f, "+12.5%"}, {2.3f, "+130%"}})
        EXPECT_EQ(BonusPercentage(multiplier), text);
}

TEST_F(CharacterContent, OnlyTheCurrentCharactersObjectsAreActive) {
    Show(R"(<group name="slot">
              <CharacterSlotSpecificContent m_slot="0" m_characterContent="N, V, F, " m_characterContentLocked="L"
                                            m_extraContentTypes="Fenlo, Velko, Fenlo" m_extraContentObjects="1, 2, 3"/>
              <image name="N"/><image name="V"/><image name="F" sprite="icons/store"/><image name="L" active="false"/>
              <image name="1"/><image name="2"/><image name="3"/>
            </group>
            <group name="uneven">
              <CharacterSlotSpecificContent m_extraContentTypes="Velko, Velko" m_extraContentObjects="4"/><image name="4"/>
            </group>)");
    auto& slot = Find<CharacterSlotSpecificContent>("slot");
    EXPECT_EQ(ActiveIn("slot"), "F13");
    EXPECT_EQ(slot.GetCharacterImage(), Find<Image>("F").sprite);
    EXPECT_EQ(ActiveIn("uneven"), "4");

    for (const auto& [character, active] : {std::pair{None, "N"}, {Brakka, ""}, {Crocan, ""}}) {
        slot.SetCharacter(character);
        EXPECT_EQ(ActiveIn("slot"), active);
        EXPECT_FALSE(slot.ValidCharacterSelected());
        EXPECT_FALSE(slot.GetCharacterImage());
    }
    SetTeam(Velko, Fenlo, None);
    slot.Refresh();
    slot.Lock(true);
    EXPECT_EQ(ActiveIn("slot"), "VL2");
}

TEST_F(CharacterContent, ASlotOfTheTeamBuilderKeepsItsContentWithoutThatPage) {
    Show(
        R"(<group name="slot"><CharacterSlotSpecificContent m_characterSelectSlot="true" m_character="Brakka"/></group>)");
    EXPECT_EQ(Find<CharacterSlotSpecificContent>("slot").GetCharacter(), Brakka);
    EXPECT_EQ(TakeErrors().size(), 1u);
}

TEST_F(CharacterContent, ALockedTileIsGreyAndNamesTheLevelFromOne) {
    Show(R"(<image name="tile">
              <CharacterUnlockCostsBinding m_character="Fenlo" m_unlocksText="level" m_charImage="this" m_greyscaleMaterial="greyscale"/>
              <text name="level"/>
            </image>)");
    EXPECT_EQ(Find<Text>("level").text,
              Format("{0}级解锁", CharacterDefines::GetCharacterInfo(Fenlo)->m_unlocksAtLevel + 1));
    for (const bool locked : {true, false}) {
        Find<CharacterUnlockCostsBinding>("tile").SetIsLocked(locked);
        EXPECT_EQ(Find<Image>("tile").material != nullptr, locked);
    }
}

TEST_F(CharacterContent, AModifierFollowsItsInformationElseItsSlotElseTheSelection) {
    const std::string part = R"(<PerCharacterObject><m_characterChildObjects>
        <item m_children="N"/><item m_children="V, shared"/><item m_children="F, shared"/><item/><item m_children="P"/><item/><item/><item/>
        </m_characterChildObjects></PerCharacterObject>
        <image name="N"/><image name="V"/><image name="F"/><image name="P"/><image name="shared"/></group>)";
    Show("<group><CharacterSlotSpecificContent m_slot='2'/><group name='inSlot'>" + part + "</group>" +
         "<group name='selected'>" + part +
         "<group><TeamSwapCharacterInformation m_character='Velko'/><group name='informed'>" + part +
         "</group>");
    const auto shown = [] {
        return ActiveIn("inSlot") + "|" + ActiveIn("selected") + "|" + ActiveIn("informed");
    };
    EXPECT_EQ(shown(), "P|Fshared|Vshared");
    Change(2, None);
    EXPECT_EQ(shown(), "N|Fshared|Vshared");
    Change(0, Brakka);
    EXPECT_EQ(shown(), "N||Vshared");
    Page().SendToSubtree("OnCharacterChange", Pella);
    EXPECT_EQ(shown(), "P|P|P");
}

TEST_F(CharacterContent, AnImageIsMovedAndReplacedForOneCharacter) {
    Show(R"(<image name="picture" sprite="{page.Slot0_Image}">
              <BoundImageReplacement m_slot="0"><m_replacements><item/><item/><item m_sprite="icons/store"/></m_replacements></BoundImageReplacement>
              <BoundImageOffsets m_slot="0">
                <m_defaultValues m_xPosition="10" m_xScale="1" m_yScale="1" m_width="100" m_height="50"/>
                <m_offsets><item/><item/><item m_xPosition="5" m_yPosition="7" m_rotation="30" m_yScale="1" m_height="20"/></m_offsets>
              </BoundImageOffsets>
            </image>
            <image name="replacement" sprite="icons/store"/>)");
    const auto& rectangle = Find<Rectangle>("picture");
    EXPECT_EQ(Find<Image>("picture").sprite, Find<Image>("replacement").sprite);
    EXPECT_EQ(rectangle.AnchoredPosition(), glm::vec2(15, 7));
    EXPECT_EQ(rectangle.Size(), glm::vec2(100, 70));
    EXPECT_EQ(rectangle.Owner().LocalScale(), glm::vec3(1, 2, 1));
    EXPECT_NEAR(ToEuler(rectangle.Owner().LocalRotation()).z, 30, 0.01);

    Change(0, Crocan); // beyond both lists
    EXPECT_EQ(Find<Image>("picture").sprite, CharacterDefines::GetCharacterInfo(Crocan)->m_junctionImage);
    EXPECT_EQ(rectangle.AnchoredPosition(), glm::vec2(10, 0));
    EXPECT_EQ(rectangle.Size(), glm::vec2(100, 50));
}

bool DrawsWith(std::string_view picture, uint32_t color) {
    const std::string file = SOURCE_FOLDER "/data/pictures/" + std::string(picture) + ".svg";
    const std::string code = Format("#{0:X2}{1:X2}{2:X2}", color & 255, color >> 8 & 255, color >> 16 & 255);
    return Files::ReadText(file).value().find(code) != std::string::npos;
}

TEST_F(CharacterContent, APictureHasTheColorsAndThePinwheelOfTheModel) {
    Show("<use template='menu/runner'/>");
    for (const Courier type : {Velko, Fenlo, Brakka, Pella, Wyndie, Umbrik, Crocan}) {
        const std::string name = ToLower(EnumName(type));
        CharacterLoader::SetSpecialCharacterLineUp({None, type, None});
        CharacterLoader::Instance()->PerformCharacterLoading();
        RunFrame();
        const Object& model = Scenes::FindFirst<Character>()->Owner();
        const auto& modelPinwheel = *model.FindDescendant("pinwheel")->Get<MeshRenderer>();
        const Palette& colors = *modelPinwheel.palette();
        const uint32_t wheel = modelPinwheel.model->Geometry().Colors().front();

        Find<CharacterSpecificContent>("runner").SetCharacter(type);
        EXPECT_EQ(Find<Image>("suit").color, *colors.Find("suit")) << name;
        EXPECT_EQ(Find<Image>("collar").color, *colors.Find("scarf")) << name;
        const Image& pinwheel = *Page().FindDescendant("pinwheel")->GetInSubtree<Image>();
        const std::string shape = modelPinwheel.model->Name().substr(std::strlen("models/"));
        EXPECT_TRUE(pinwheel.sprite->Name().ends_with(shape)) << pinwheel.sprite->Name();
        // An illustration has its own colors, and all others are tinted.
        EXPECT_TRUE(pinwheel.color == Color() ? DrawsWith(shape, wheel) : pinwheel.color.ToBytes() == wheel)
            << name;

        for (const char* part : {"suit", "scarf"}) {
            EXPECT_TRUE(DrawsWith("characters/" + name + "_figure", colors.Find(part)->ToBytes()))
                << name << ": run tools/make_runner_pictures.py";
        }
    }
}

TEST_F(CharacterContent, TheLandingPageShowsTheProfilesTeam) {
    Start();
    const PlayerStateDictionary other = PlayerStateDictionary::FromPlayerState(*PlayerState::Instance());
    SetTeam(Umbrik, Wyndie, None);
    TapAndWait("start");
    for (const auto& [name, visible] :
         {std::pair{"lantern", true}, {"dandelion", true}, {"empty", true}, {"fourBlades", false}})
        EXPECT_EQ(IsVisible(name), visible) << name;

    // A download replaces the profile while the page is open.
    PlayerState::Submit(other);
    RunFrame();
    EXPECT_FALSE(IsVisible("dandelion"));
}

} // namespace
