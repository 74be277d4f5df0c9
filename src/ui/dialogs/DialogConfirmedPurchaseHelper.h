#pragma once

#include "screens/team/DialogConfirmedPurchase.h"

namespace Zephrun {

// Opens the dialog that reveals a new or upgraded character.
// PENDING: DialogConfirmedPurchaseHelper. Placeholder: the dialog has no page, so nothing opens.
class DialogConfirmedPurchaseHelper {
public:
    static void
    OpenDialogConfirmedPurchase(const DialogConfirmedPurchase::DisplayProperties& /*displayProperties*/) {}
};

} // namespace Zephrun
