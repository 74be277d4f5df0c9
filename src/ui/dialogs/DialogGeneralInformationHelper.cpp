#include "ui/dialogs/DialogGeneralInformationHelper.h"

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

} // namespace Zephrun
