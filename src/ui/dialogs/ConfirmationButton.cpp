#include "ui/dialogs/ConfirmationButton.h"

#include "platform/interface/Button.h"
#include "platform/objects/Object.h"
#include "shell/text/LanguageStringIdentifier.h"
#include "ui/dialogs/DialogGeneralInformationHelper.h"
#include "ui/pages/PageIdentifiers.h"
#include "ui/stacks/DialogSystem.h"

namespace Zephrun {

DESCRIBE(ConfirmationButton, Component, ConfirmClick, DoButtonClick, m_confirmRequired,
         m_specificDialogOverride, m_confirmationTitle, m_confirmationInfo, m_confirmationNegative,
         m_confirmationPositive)

ConfirmationButton::ConfirmationButton()
    : m_confirmationTitle(LanguageStringIdentifier::LABEL_ARE_YOU_SURE),
      m_confirmationNegative(LanguageStringIdentifier::ACTION_NO),
      m_confirmationPositive(LanguageStringIdentifier::ACTION_YES) {}

void ConfirmationButton::OnStart() {
    auto* button = Owner().GetInSubtree<Button>(Object::Include::Inactive);
    if (!button) return;
    m_btnOnClick = std::exchange(button->onClick, {});
    button->onClick.Add(this, &ConfirmationButton::ConfirmClick);
}

void ConfirmationButton::ConfirmClick() {
    if (!m_confirmRequired) return DoButtonClick();
    const DialogGeneralInformation::DialogOperation doClick = [self = Ref<ConfirmationButton>(this)] {
        if (self) self->DoButtonClick();
    };
    if (PageId(m_specificDialogOverride)) {
        DialogSystem::Instance()->ShowPage(DialogPageIdentifier::quit_event_confirmation, Value::Of(doClick));
        return;
    }
    DialogGeneralInformation::DisplayProperties question;
    question.m_titleID = m_confirmationTitle;
    question.m_informationLabelID = m_confirmationInfo;
    question.m_negativeButtonLabelID = m_confirmationNegative;
    question.m_positiveButtonLabelID = m_confirmationPositive;
    question.m_confirmationCallback = doClick;
    question.m_closeButtonEnabled = false;
    DialogGeneralInformationHelper::OpenDialogGeneralInformation(question, false);
}

} // namespace Zephrun
