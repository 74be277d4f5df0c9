#include "ui/dialogs/DialogGeneralInformation.h"

#include "shell/flow/PauseSystem.h"
#include "shell/text/PQLanguage.h"

namespace Zephrun {

DESCRIBE(DialogGeneralInformation, Component, OnShow, Confirm, Decline, Title, SetTitle, HasTitle,
         NegativeButtonLabel, SetNegativeButtonLabel, PositiveButtonLabel, SetPositiveButtonLabel,
         ButtonsEnabled, SetButtonsEnabled, NegativeButtonEnabled, SetNegativeButtonEnabled,
         CloseButtonEnabled, SetCloseButtonEnabled, m_title, m_negativeButtonLabel, m_posItiveButtonLabel,
         m_informationLabel, m_confirmationLabel, m_buttonsEnabled, m_negativeButtonEnabled,
         m_closeButtonEnabled, m_confirmationContent)

void DialogGeneralInformation::OnShow(const DisplayProperties& settings) {
    if (PauseSystem::NotNull()) PauseSystem::Instance()->RequestPause(true);
    SetProperties(settings);
    if (m_confirmationContent) m_confirmationContent->SetActive(!m_confirmationLabel.empty());
}

void DialogGeneralInformation::SetProperties(const DisplayProperties& settings) {
    m_confirmCallback = settings.m_confirmationCallback;
    m_declineCallback = settings.m_declineCallback;
    m_title = PQLanguage::GetText(settings.m_titleID);
    m_negativeButtonLabel = PQLanguage::GetText(settings.m_negativeButtonLabelID);
    m_posItiveButtonLabel = PQLanguage::GetText(settings.m_positiveButtonLabelID);
    m_informationLabel = PQLanguage::GetText(settings.m_informationLabelID);
    m_confirmationLabel = PQLanguage::GetText(settings.m_confirmationLabelID);
    m_buttonsEnabled = settings.m_buttonsEnabled;
    m_negativeButtonEnabled = settings.m_negativeButtonEnabled;
    m_closeButtonEnabled = settings.m_closeButtonEnabled;
}

void DialogGeneralInformation::Confirm() {
    // Call a copy, because the callback may replace the stored one.
    if (const DialogOperation callback = m_confirmCallback) callback();
}

void DialogGeneralInformation::Decline() {
    if (const DialogOperation callback = m_declineCallback) callback();
}

} // namespace Zephrun
