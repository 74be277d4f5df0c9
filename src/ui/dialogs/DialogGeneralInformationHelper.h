#pragma once

#include "ui/dialogs/DialogGeneralInformation.h"

namespace Zephrun {

class DialogGeneralInformationHelper {
public:
    // At once over an open dialog, or when that one closes. A message that follows another one, as from its
    // callback, must be enqueued: asked for at once, a page that is on top already is dropped.
    static void
    OpenDialogGeneralInformation(const DialogGeneralInformation::DisplayProperties& displayProperties,
                                 bool enqueue);
};

} // namespace Zephrun
