#pragma once

#include "ui/dialogs/DialogGeneralInformation.h"

namespace Zephrun {

// Opens the dialog for simple messages and questions.
class DialogGeneralInformationHelper {
public:
    // Opens it on top of the current dialog or, with `enqueue`, after that one closes. A message that follows
    // another message, for example from its callback, must be enqueued: a request to show the page that is
    // already on top is ignored.
    static void
    OpenDialogGeneralInformation(const DialogGeneralInformation::DisplayProperties& displayProperties,
                                 bool enqueue);
    // The same for a message whose only button is "OK".
    static void ShowMessage(LanguageStringIdentifier title, LanguageStringIdentifier information,
                            bool enqueue);
};

} // namespace Zephrun
