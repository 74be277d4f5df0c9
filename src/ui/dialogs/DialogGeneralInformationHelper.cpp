#include "ui/dialogs/DialogGeneralInformationHelper.h"

#include "shell/text/LanguageStringIdentifier.h"
#include "ui/pages/PageIdentifiers.h"
#include "ui/stacks/DialogSystem.h"

namespace Zephrun {

void DialogGeneralInformationHelper::OpenDialogGeneralInformation(
    const DialogGeneralInformation::DisplayProperties& displayProperties, bool enqueue) {
    const Value data = Value::Of(displayProperties);
    if (enqueue)
        DialogSystem::Instance()->EnqueuePageAfterCurrent(DialogPageIdentifier::general_information, data);
    else
        DialogSystem::Instance()->ShowPage(DialogPageIdentifier::general_information, data);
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
