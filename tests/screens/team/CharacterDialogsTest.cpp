#include "platform/interface/Rectangle.h"
#include "platform/interface/ScrollView.h"
#include "platform/objects/Scene.h"
#include "profile/PlayerStateWriter.h"
#include "profile/characters/CharacterAbilityLevels.h"
#include "profile/characters/CharacterUnLocks.h"
#include "screens/team/CharacterSelectedInfoDisplay.h"
#include "tests/GameTest.h"
#include "ui/dialogs/DialogConfirmedPurchaseHelper.h"
#include "ui/stacks/DialogSystem.h"

namespace {

using namespace Zephrun;
using enum CharacterDefines::Type;

class CharacterDialogs : public GameTest {
protected:
    CharacterDialogs() {
        Start();
        Tap("start");
        WaitForPages();
    }

    static void SetLevel(Courier character, int32_t level) {
        PlayerStateWriter writer("Test");
        writer.PlayerState.SetCharacterState(character, {.UpgradableLevel = level});
        writer.Dispose();
    }
    void OpenInfo(Courier character) {
        CharacterSelectedInfo::SelectedCharacter(character);
        DialogSystem::Instance()->ShowPage(DialogPageIdentifier::character_select_info);
        WaitForPages();
    }
};

TEST_F(CharacterDialogs, Photos) {
    SetLevel(Velko, 3);
    OpenInfo(Velko);
    RunFor(0.5);
    Photograph("build/info_velko.png");
    Back();
    WaitForPages();
    OpenInfo(Umbrik);
    RunFor(0.5);
    Photograph("build/info_umbrik.png");
    Back();
    WaitForPages();
    DialogSystem::Instance()->ShowPage(DialogPageIdentifier::character_locked_info);
    WaitForPages();
    RunFor(0.7);
    Photograph("build/locked.png");
    Back();
    WaitForPages();
    DialogConfirmedPurchase::DisplayProperties reveal;
    reveal.m_character = Pella;
    reveal.m_characterSpriteLabelID = CharacterDefines::GetLocalisedName(Pella);
    DialogConfirmedPurchaseHelper::GetCharacterAbilityStrings(Pella, reveal);
    DialogConfirmedPurchaseHelper::OpenDialogConfirmedPurchase(reveal);
    WaitForPages();
    for (int i = 0; i < 8; ++i) {
        Photograph("build/reveal" + std::to_string(i) + ".png");
        RunFor(i < 4 ? 0.1 : 0.4);
    }
    Back();
    WaitForPages();
    PlayerStateWriter writer("Rings");
    writer.PlayerState.AddRings(100000);
    writer.Dispose();
    CharacterAbilityLevels::Instance()->UpgradeAbility(Velko, Velko, [] {});
    WaitForPages();
    RunFor(1.5);
    Photograph("build/evolved.png");
}

} // namespace
