#pragma once

#include "ui/dialogs/DialogGeneralInformation.h"

namespace Zephrun {

class DialogGeneralInformationHelper {
public:
    // At once over an open dialog, or when that one closes.
    static void
    OpenDialogGeneralInformation(const DialogGeneralInformation::DisplayProperties& displayProperties,
                                 bool enqueue);
};

} // namespace Zephrun
