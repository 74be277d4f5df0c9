#include "ui/dialogs/DialogGeneralInformationHelper.h"

#include "shell/text/LanguageStringIdentifier.h"
#include "ui/pages/PageIdentifiers.h"
#include "ui/stacks/DialogSystem.h"

namespace Zephrun {

void DialogGeneralInformationHelper::OpenDialogGeneralInformation(
    const DialogGeneralInformation::DisplayProperties& displayProperties, bool enqueue) {
    constexpr DialogPageIdentifier message = DialogPageIdentifier::general_information;
    const Value data = Value::Of(displayProperties);
    DialogSystem& dialogs = *DialogSystem::Instance();
    // The stack ignores a request for a page that it has already.
    if (enqueue || dialogs.IsPageOpen(message))
        dialogs.EnqueuePageAfterCurrent(message, data);
    else
        dialogs.ShowPage(message, data);
}

void DialogGeneralInformationHelper::ShowMessage(LanguageStringIdentifier title,
                                                 LanguageStringIdentifier information, bool enqueue) {
    DialogGeneralInformation::DisplayProperties message;
    message.m_titleID = title;
    message.m_informationLabelID = information;
    message.m_positiveButtonLabelID = LanguageStringIdentifier::ACTION_OK;
    message.m_negativeButtonEnabled = false;
    message.m_closeButtonEnabled = false;
    OpenDialogGeneralInformation(message, enqueue);
}

} // namespace Zephrun
