#pragma once

#include "screens/team/DialogConfirmedPurchase.h"

namespace Zephrun {

// Opens the dialog that reveals a new or upgraded character.
class DialogConfirmedPurchaseHelper {
public:
    // The dialog opens after all dialogs now on the stack have closed.
    static void
    OpenDialogConfirmedPurchase(const DialogConfirmedPurchase::DisplayProperties& displayProperties);
    // Fills in the texts for a character that has joined the team.
    static void GetCharacterAbilityStrings(CharacterDefines::Type character,
                                           DialogConfirmedPurchase::DisplayProperties& displayProperties);
};

} // namespace Zephrun
