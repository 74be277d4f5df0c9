#pragma once

#include "ui/dialogs/DialogGeneralInformation.h"

namespace Zephrun {

// Opens the dialog for simple messages and questions.
class DialogGeneralInformationHelper {
public:
    // Opens it on top of the current dialog or, with `enqueue`, after that one closes. The answer to what the
    // player has just pressed belongs on top. Messages never cover each other: the second one waits.
    static void
    OpenDialogGeneralInformation(const DialogGeneralInformation::DisplayProperties& displayProperties,
                                 bool enqueue);
    // The same for a message whose only button is "OK".
    static void ShowMessage(LanguageStringIdentifier title, LanguageStringIdentifier information,
                            bool enqueue);
};

} // namespace Zephrun
