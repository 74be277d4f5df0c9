#pragma once

#include "platform/objects/EventList.h"
#include "shell/text/LanguageStringIdentifierFwd.h"
#include "ui/pages/PageIdentifiersFwd.h"

namespace Zephrun {

// Asks the player for confirmation before a button's listeners run. The button is on this object or on a
// descendant.
class ConfirmationButton : public Component {
    REFLECTED
public:
    ConfirmationButton();

    void ConfirmClick();
    void DoButtonClick() { m_btnOnClick.Raise(); }

    bool m_confirmRequired = true;

protected:
    void OnStart() override;

private:
    // If set to any page, the dialog "quit_event_confirmation" is used instead of the general one.
    DialogPageIdentifier m_specificDialogOverride{};
    LanguageStringIdentifier m_confirmationTitle;
    LanguageStringIdentifier m_confirmationInfo{};
    LanguageStringIdentifier m_confirmationNegative;
    LanguageStringIdentifier m_confirmationPositive;
    EventList m_btnOnClick; // the button's original listeners
};

} // namespace Zephrun
