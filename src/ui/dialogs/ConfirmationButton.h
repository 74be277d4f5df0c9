#pragma once

#include "platform/objects/EventList.h"
#include "shell/text/LanguageStringIdentifier.h"
#include "ui/pages/PageIdentifiers.h"

namespace Zephrun {

// Puts a question before whatever the button on this object or below it does.
class ConfirmationButton : public Component {
    REFLECTED
public:
    void ConfirmClick();
    void DoButtonClick() { m_btnOnClick.Raise(); }

protected:
    void OnStart() override;

private:
    bool m_confirmRequired = true;
    DialogPageIdentifier m_specificDialogOverride{}; // any page: asks with the dialog about quitting an event
    LanguageStringIdentifier m_confirmationTitle = LanguageStringIdentifier::LABEL_ARE_YOU_SURE;
    LanguageStringIdentifier m_confirmationInfo{};
    LanguageStringIdentifier m_confirmationNegative = LanguageStringIdentifier::ACTION_NO;
    LanguageStringIdentifier m_confirmationPositive = LanguageStringIdentifier::ACTION_YES;
    EventList m_btnOnClick; // what the button did before
};

} // namespace Zephrun
