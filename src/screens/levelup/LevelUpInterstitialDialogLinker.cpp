#include "screens/levelup/LevelUpInterstitialDialogLinker.h"

#include "screens/team/CharacterSelectedInfo.h"
#include "ui/carousel/Carousel.h"
#include "ui/pages/PageIdentifiers.h"
#include "ui/stacks/DialogSystem.h"
#include "ui/stacks/MenuSystem.h"

namespace Zephrun {

DESCRIBE(LevelUpInterstitialDialogLinker, Component)

void LevelUpInterstitialDialogLinker::OnFeatureShowMe(MenuPageIdentifier targetPage) {
    MenuSystem::Instance()->MoveToPage(targetPage, true);
}

void LevelUpInterstitialDialogLinker::OnCharacterShowMe(CharacterDefines::Type character) {
    MenuSystem::Instance()->MoveToPage(MenuPageIdentifier::characterselect, true);
    StartRoutine(ShowCharacterInfo(character));
}

Routine LevelUpInterstitialDialogLinker::ShowCharacterInfo(CharacterDefines::Type character) {
    co_await NextFrame();
    CharacterSelectedInfo::SelectedCharacter(character);
    const auto centre = [character](GuiPage& dialog) {
        if (auto* carousel = dialog.Owner().GetInSubtree<Carousel>(Object::Include::Inactive))
            carousel->CenterOnCharacter(character);
    };
    DialogSystem::Instance()->EnqueuePageAfterCurrent(DialogPageIdentifier::character_select_info, {},
                                                      centre);
}

} // namespace Zephrun
