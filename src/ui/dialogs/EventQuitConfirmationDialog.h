#pragma once

#include "ui/dialogs/DialogGeneralInformation.h"
#include "ui/pages/DialogPage.h"

namespace Zephrun {

// The dialog "quit_event_confirmation", which warns the player that leaving a live event's run gives no
// score. The page data is the action that quits.
class EventQuitConfirmationDialog : public DialogPage {
    REFLECTED
public:
    void Show(const Value& parameters) override;
    // The layout closes the dialog first.
    void Action_Yes();

private:
    DialogGeneralInformation::DialogOperation m_positiveCallback;
};

} // namespace Zephrun
