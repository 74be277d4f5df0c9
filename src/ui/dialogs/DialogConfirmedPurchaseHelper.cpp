#include "ui/dialogs/DialogConfirmedPurchaseHelper.h"

#include "ui/pages/PageIdentifiers.h"
#include "ui/stacks/DialogSystem.h"

namespace Zephrun {

void DialogConfirmedPurchaseHelper::OpenDialogConfirmedPurchase(
    const DialogConfirmedPurchase::DisplayProperties& displayProperties) {
    DialogSystem::Instance()->EnqueuePage(DialogPageIdentifier::upgrade_confirm,
                                          Value::Of(displayProperties));
}

void DialogConfirmedPurchaseHelper::GetCharacterAbilityStrings(
    CharacterDefines::Type character, DialogConfirmedPurchase::DisplayProperties& displayProperties) {
    using Defines = CharacterDefines;
    displayProperties.m_Ability1NameID = Defines::GetLocalisedSignatureAbility(character, false, false);
    displayProperties.m_Ability1DescID = Defines::GetLocalisedSignatureAbility(character, true, false);
    displayProperties.m_Ability2NameID = Defines::GetLocalisedScoreBonusDescription(character, false, false);
    displayProperties.m_Ability2DescID = Defines::GetLocalisedScoreBonusDescription(character, true, false);
}

} // namespace Zephrun
