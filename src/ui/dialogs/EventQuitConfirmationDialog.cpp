/*
 * Keeps the action that arrives as page data when the dialog is shown, and runs it on
 * confirmation; without such data, confirming runs nothing.
 */
#include "ui/dialogs/EventQuitConfirmationDialog.h"

namespace Zephrun {

DESCRIBE(EventQuitConfirmationDialog, DialogPage, Action_Yes)

void EventQuitConfirmationDialog::Show(const Value& parameters) {
    const auto* const operation = parameters.As<DialogGeneralInformation::DialogOperation>();
    m_positiveCallback = operation ? *operation : nullptr;
    DialogPage::Show(parameters);
}

void EventQuitConfirmationDialog::Action_Yes() {
    if (m_positiveCallback) m_positiveCallback();
}

} // namespace Zephrun
