#include "ui/dialogs/EventQuitConfirmationDialog.h"

namespace Zephrun {

DESCRIBE(EventQuitConfirmationDialog, DialogPage, Action_Yes)

void EventQuitConfirmationDialog::Show(const Value& parameters) {
    const Operation* const operation = parameters.As<Operation>();
    m_positiveCallback = operation ? *operation : Operation();
    DialogPage::Show(parameters);
}

void EventQuitConfirmationDialog::Action_Yes() {
    if (m_positiveCallback) m_positiveCallback();
}

} // namespace Zephrun
