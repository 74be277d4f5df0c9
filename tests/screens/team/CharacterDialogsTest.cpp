#include "core/events/PQEventDispatch.h"
#include "platform/data/StyleSheet.h"
#include "platform/interface/Image.h"
#include "platform/interface/Rectangle.h"
#include "platform/interface/ScrollView.h"
#include "platform/text/Format.h"
#include "profile/PlayerStateWriter.h"
#include "profile/characters/CharacterAbilityLevels.h"
#include "profile/characters/CharacterUnLocks.h"
#include "profile/ladder/ProgressLadderManager.h"
#include "screens/team/CharacterPurchase.h"
#include "screens/team/CharacterSelectedInfo.h"
#include "shell/text/LanguageStringIdentifier.h"
#include "tests/GameTest.h"
#include "tests/SoundLog.h"
#include "ui/binding/PropertyReference.h"
#include "ui/dialogs/DialogConfirmedPurchaseHelper.h"
#include "ui/stacks/DialogSystem.h"

namespace {

using namespace Zephrun;
using enum CharacterDefines::Type;
using Info = CharacterSelectedInfo;
using Reveal = DialogConfirmedPurchase::DisplayProperties;

class CharacterDialogs : public GameTest {
protected:
    void Begin() {
        Start();
        Tap("start");
        WaitForPages();
    }
    static void ChangeProfile(const auto& change) {
        PlayerStateWriter writer("Test");
        change(writer.PlayerState);
        writer.Dispose();
    }
    static void SetLevel(Courier character, int32_t level) {
        ChangeProfile(
            [&](auto& profile) { profile.SetCharacterState(character, {.UpgradableLevel = level}); });
    }
    void OpenInfo(Courier character) {
        Info::SelectedCharacter(character);
        DialogSystem::Instance()->ShowPage(DialogPageIdentifier::character_select_info);
        WaitForPages();
    }
    void Close() {
        Back();
        WaitForPages();
    }
    static PageId OpenDialog() { return DialogSystem::Instance()->CurrentPageID(); }
    static bool IsShown(std::string_view text) { return std::ranges::count(VisibleTexts(), text) > 0; }
    static Object& Find(std::string_view name) {
        return *DialogSystem::Instance()->CurrentPage()->Owner().FindDescendant(name);
    }
    static Reveal NewMember(Courier character) {
        Reveal reveal;
        reveal.m_character = character;
        reveal.m_characterSpriteLabelID = CharacterDefines::GetLocalisedName(character);
        DialogConfirmedPurchaseHelper::GetCharacterAbilityStrings(character, reveal);
        return reveal;
    }
    // The colours of the levels: owned, Current, next, special and normal. "!" marks a special value.
    static std::string Levels() {
        std::string levels;
        for (const Info::AbilityLevelInfo& level : Info::AbilitiesLevelsInfo()) {
            const auto is = [&](const char* color) {
                return level.m_backgroundGradientStart == StyleSheet::GetColor(color);
            };
            levels += is("mint") ? "o" : is("orange") ? "C" : is("skyLight") ? "n" : is("haze") ? "s" : "-";
            if (level.m_valueGradientStart == StyleSheet::GetColor("night")) levels += "!";
        }
        return levels;
    }
};

TEST_F(CharacterDialogs, TheInfoDescribesTheSelectedCharacterAndItsLevels) {
    Begin();
    SetLevel(Velko, 3);
    OpenInfo(Velko);
    EXPECT_EQ(Levels(), "oooCn!----s!----s!");
    for (const char* text : {"维可", "疾风突击", "他冲刺时，敌人和障碍变金环", "+40%", "+60%", "100", "15"})
        EXPECT_TRUE(IsShown(text)) << text;
    for (const auto& [name, visible] : {std::pair("velko", true),
                                        {"fenlo", false},
                                        {"upgrade", true},
                                        {"buy", false},
                                        {"next", false},
                                        {"balance", true}})
        EXPECT_EQ(Find(name).IsActive(), visible) << name;

    Info::SelectedCharacter(Pella); // ignored while the dialog is open
    EXPECT_EQ(Info::Type(), Velko);
    EXPECT_EQ(CountAllocations(0.5), 0);
    Close();

    OpenInfo(Umbrik);
    EXPECT_EQ(Levels(), "Cn--s!----s!----s!");
    for (const auto& [name, visible] :
         {std::pair("umbrik", true), {"upgrade", false}, {"buy", true}, {"next", false}, {"balance", false}})
        EXPECT_EQ(Find(name).IsActive(), visible) << name;
    EXPECT_TRUE(IsShown("200"));
}

TEST_F(CharacterDialogs, TheInfoShowsTheNewPriceIfAProfileWasLoadedBehindAnotherDialog) {
    Begin();
    OpenInfo(Velko);
    EXPECT_TRUE(IsShown("100"));
    DialogSystem::Instance()->ShowPage(DialogPageIdentifier::general_information);
    WaitForPages();
    SetLevel(Velko, 2);
    PQEventDispatch::GenerateEvent(EventNames::PlayerStateLoadComplete, *PlayerState::Instance());
    Close();
    EXPECT_EQ(Info::Type(), Velko);
    EXPECT_EQ(Levels(), "ooCns!----s!----s!");
    EXPECT_TRUE(IsShown("600")) << ScreenText();
}

TEST_F(CharacterDialogs, TheOpenInfoFollowsAnotherProfile) {
    Begin();
    OpenInfo(Umbrik);
    EXPECT_TRUE(IsShown("邀请")) << ScreenText();
    ChangeProfile([](auto& profile) { profile.SetCharacterUnlocks(-1); });
    SetLevel(Umbrik, 3);
    PQEventDispatch::GenerateEvent(EventNames::PlayerStateLoadComplete, *PlayerState::Instance());
    RunFrame();
    const std::string shown = ScreenText();
    Close();
    OpenInfo(Umbrik);
    EXPECT_EQ(shown, ScreenText());
}

TEST_F(CharacterDialogs, TheInfoScrollsToTheCurrentLevel) {
    Begin();
    for (const int32_t level : {0, 1, 3, 7, 13, 14}) {
        SetLevel(Velko, level);
        OpenInfo(Velko);
        const auto& view = *Find("levels").Get<ScrollView>();
        EXPECT_NEAR(view.Position().y, 1 - level / 14.0f, 0.001f);
        const auto frame = view.Get<Rectangle>()->WorldCorners();
        const auto row = view.content->Owner().Children()[level]->Get<Rectangle>()->WorldCorners();
        EXPECT_GE(row[0].y, frame[0].y - 0.01f) << level;
        EXPECT_LE(row[1].y, frame[1].y + 0.01f) << level;
        EXPECT_EQ(Find("upgrade").IsActive(), level < 14);
        EXPECT_EQ(Find("next").IsActive(), level == 0 || level == 1 || level == 7);
        // An evolution costs the currency whose balance is shown.
        if (level < 14) {
            EXPECT_EQ(Find("upgrade").FindDescendant("korrinIcon")->IsActive(), Find("balance").IsActive());
            EXPECT_NE(Find("upgrade").FindDescendant("goldIcon")->IsActive(), Find("balance").IsActive());
        }
        Close();
    }
}

TEST_F(CharacterDialogs, ACharacterWithASingleLevelHasOneRow) {
    ReplaceData(
        "templates/characters/ability_levels.xml",
        "<object name='AbilityLevels'><CharacterAbilityLevels/><ScoreMultiplier "
        "m_affectsCharacterType='Velko' "
        "m_abilityNameShortStringID='SCORE_MULTIPLIER_SHORT_COMBO' m_multiplierValues='1.5'/></object>");
    Begin();
    OpenInfo(Velko);
    EXPECT_EQ(Levels(), "C");
    EXPECT_TRUE(IsShown("+50%"));
    EXPECT_FALSE(IsShown("2"));
    EXPECT_EQ(Find("levels").Get<ScrollView>()->Position().y, 1);
    Close();
    OpenInfo(Fenlo); // has none
    EXPECT_EQ(Levels(), "");
}

TEST_F(CharacterDialogs, ThePurchaseFromTheInfoClosesItAndChargesOnce) {
    Begin();
    ChangeProfile([](auto& profile) { profile.AddFreeKorrinRings(500); });
    OpenInfo(Umbrik);
    Tap("buy");
    Tap("buy"); // the dialog is already closing
    EXPECT_TRUE(CharacterUnLocks::GetIsUnlocked(Umbrik));
    EXPECT_EQ(PlayerState::Instance()->KorrinRings(), 300);
    WaitForPages();
    EXPECT_NE(OpenDialog(), DialogPageIdentifier::character_select_info);
}

TEST_F(CharacterDialogs, AnUpgradeIsInTheInfoWhenItOpensAgain) {
    Begin();
    ChangeProfile([](auto& profile) { profile.AddRings(10000); });
    OpenInfo(Velko);
    EXPECT_TRUE(IsShown("100"));
    CharacterAbilityLevels::Instance()->UpgradeAbility(Velko, Velko, [] { Info::SelectedCharacter(Velko); });
    EXPECT_TRUE(IsShown("100")) << "the open dialog keeps its data";
    Close();
    RunFor(0.8);
    EXPECT_TRUE(ScreenText().ends_with("|距离得分加成提高了！|2|")) << "the level is counted from 1";
    Close();
    OpenInfo(Velko);
    EXPECT_TRUE(IsShown("250"));
    EXPECT_TRUE(Levels().starts_with("oCn"));
}

TEST_F(CharacterDialogs, RevealsWaitForTheOpenDialogAndThenShowOneAfterTheOther) {
    Begin();
    OpenInfo(Velko);
    // The second is inserted below the first.
    for (const Courier character : {Pella, Crocan})
        DialogConfirmedPurchaseHelper::OpenDialogConfirmedPurchase(NewMember(character));
    RunFor(0.5);
    EXPECT_EQ(OpenDialog(), DialogPageIdentifier::character_select_info);
    SoundLog sounds;
    Close();
    EXPECT_TRUE(IsShown("佩拉成为新伙伴！"));
    RunFor(2);
    EXPECT_TRUE(IsVisible("fan"));
    const SoundLog::Names heard = sounds.Take();
    EXPECT_EQ(std::ranges::count(heard, "sounds/interface/courier_joined"), 1);
    EXPECT_EQ(std::ranges::count(heard, "sounds/voices/pella_vo_short_intro"), 1);
    Tap("close");
    WaitForPages();
    EXPECT_TRUE(IsShown("克洛坎成为新伙伴！"));
    EXPECT_TRUE(IsVisible("toolBelt"));
    Close();
    EXPECT_TRUE(DialogSystem::Instance()->Empty());
}

TEST_F(CharacterDialogs, ARevealDescribesTheNewMemberOrTheNewLevel) {
    using enum LanguageStringIdentifier;
    Begin();
    Reveal defaults;
    defaults.m_character = Fenlo;
    const auto upgrade = [](float multiplier, bool evolve = false) {
        Reveal reveal;
        reveal.m_character = Velko;
        reveal.m_upgradeNumber = multiplier;
        reveal.m_Ability1NameID = SCORE_MULTIPLIER_VELKO;
        reveal.m_Ability1DescID = LABEL_VELKO_UPGRADE_DESC;
        if (evolve) reveal.m_subTitleID = LABEL_EVOLVE_INFO;
        reveal.m_evolve = evolve;
        return reveal;
    };
    const std::string better = "能力变强了！|", tip = "只要在小队里，每一局都能得更多分。|";
    const auto raised = [](int percentage) { return Format("维可的距离得分加成提高到 +{0}%|", percentage); };
    const std::pair<Reveal, std::string> cases[] = {
        {NewMember(Pella),
         "恭喜！|连击守护|她被撞到时，连击不会中断|连击得分|每次连击都能得更多分|好的|佩拉成为新伙伴！|1|"},
        {defaults, "恭喜！|" + better + better + better + better + "好的|维可成为新伙伴！|1|"},
        {upgrade(1.125f), raised(12) + tip + "好的|距离得分加成提高了！|1|"}, // 12.5 and 37.5 become even
        {upgrade(1.375f), raised(38) + tip + "好的|距离得分加成提高了！|1|"},
        {upgrade(1, true), raised(0) + tip + "好的|进阶成功，本领大增！|1|"}};
    for (const auto& [reveal, text] : cases) {
        DialogConfirmedPurchaseHelper::OpenDialogConfirmedPurchase(reveal);
        WaitForPages();
        RunFor(0.8);
        EXPECT_TRUE(ScreenText().ends_with("|" + text)) << ScreenText();
        Close();
    }
}

TEST_F(CharacterDialogs, TheLevelsPromiseNoExperienceAtTheEndOfTheLadder) {
    Begin();
    SetLevel(Velko, 3);
    for (const bool isAtEnd : {false, true}) {
        if (isAtEnd)
            ChangeProfile([](auto& profile) {
                profile.SetProgressLadderAnimatedXPAmount(ProgressLadderManager::GetMaxXP());
            });
        OpenInfo(Velko);
        EXPECT_EQ(IsShown("经验"), !isAtEnd);
        Close();
    }
}

TEST_F(CharacterDialogs, TheLockedDialogNamesTheLevelOfEachCharacter) {
    Begin();
    DialogSystem::Instance()->ShowPage(DialogPageIdentifier::character_locked_info);
    WaitForPages();
    EXPECT_TRUE(IsShown("5级解锁"));
    int greyPictures = 0;
    for (const auto* image : DialogSystem::Instance()->CurrentPage()->Owner().GetAllInSubtree<Image>())
        greyPictures += image->Name() == "picture" && image->material;
    EXPECT_EQ(greyPictures, 3); // Fenlo can join from the start
    Tap("close");
    WaitForPages();
    EXPECT_TRUE(DialogSystem::Instance()->Empty());
}

TEST_F(CharacterDialogs, ThePurchaseQuestionFollowsTheCurrentPurchaseCharacter) {
    Begin();
    CharacterUnLocks& characters = *CharacterUnLocks::Instance();
    ChangeProfile([](auto& profile) { profile.AddFreeKorrinRings(200); });
    characters.SetCurrentPurchaseCharacter(Umbrik);
    characters.SetCurrentCharacterCost(200);
    auto& question = Object::Make("question").Add<CharacterPurchase>();
    question.RefreshTextFields();
    const auto text = [&](const char* name) {
        return *PropertyReference(&question, name).Get().As<std::string>();
    };
    EXPECT_EQ(text("m_characterCostQuestionMark"), "花费200个珂琳环？");
    EXPECT_EQ(text("m_characterCost"), "200");
    question.PurchaseCharacter();
    EXPECT_TRUE(CharacterUnLocks::GetIsUnlocked(Umbrik));
    question.CancelPurchaseCharacter();
    EXPECT_EQ(characters.CurrentPurchaseCharacter(), None);
}

TEST_F(CharacterDialogs, EachUpgradeHasOneFanfare) {
    Begin();
    ChangeProfile([](auto& profile) { profile.AddRings(5000); });
    TapAndWait("centre");
    SoundLog sounds;
    for (const std::string fanfare : {"courier_joined", "upgrade"}) { // only the first level has a dialog
        TapAndWait("upgrade");
        SoundLog::Names fanfares = sounds.Take("sounds/interface/");
        std::erase_if(fanfares,
                      [](const auto& name) { return name == "button_positive" || name == "dialog"; });
        EXPECT_EQ(fanfares, SoundLog::Names{fanfare});
        if (!DialogSystem::Instance()->Empty()) Close();
        sounds.Take();
    }
}

TEST_F(CharacterDialogs, UpgradesAndPurchasesGoThroughTheTeamBuilder) {
    Begin();
    Tap("centre");
    WaitForPages();
    ChangeProfile([](auto& profile) {
        profile.AddRings(5000);
        profile.AddFreeKorrinRings(500);
    });
    OpenInfo(Velko);
    Tap("upgrade");
    WaitForPages();
    EXPECT_TRUE(IsShown("距离得分加成提高了！"));
    Close();
    EXPECT_TRUE(Levels().starts_with("oCn"));
    OpenInfo(Velko);
    Tap("upgrade");
    Tap("upgrade"); // the dialog is already closing
    WaitForPages();
    EXPECT_EQ(PlayerState::Instance()->Rings, 5000 - 100 - 250);
    EXPECT_TRUE(DialogSystem::Instance()->Empty()) << "only some levels are celebrated";
    EXPECT_TRUE(Levels().starts_with("ooCn"));

    OpenInfo(Umbrik);
    Tap("buy");
    WaitForPages();
    EXPECT_TRUE(IsShown("安布里成为新伙伴！"));
    Close();
    EXPECT_EQ(Info::Type(), Umbrik) << "the new member is in the current slot";

    // Velko is no longer there, but is the one who is shown.
    const int32_t rings = PlayerState::Instance()->Rings;
    OpenInfo(Velko);
    EXPECT_TRUE(IsShown("600"));
    Tap("upgrade");
    WaitForPages();
    EXPECT_EQ(PlayerState::Instance()->Rings, rings - 600);
    EXPECT_EQ(CharacterAbilityLevels::Instance()->GetUpgradableLevel(Velko), 3);
    EXPECT_EQ(CharacterAbilityLevels::Instance()->GetUpgradableLevel(Umbrik), 0);
}

} // namespace
