#pragma once

#include "core/Platform.h"
#include "shell/text/LanguageStringIdentifierFwd.h"

#include <functional>

namespace Zephrun {

// The content of the dialog that shows all simple messages and questions. To open it, fill in a
// DisplayProperties and pass it to DialogGeneralInformationHelper.
class DialogGeneralInformation : public Component {
    REFLECTED
public:
    using DialogOperation = std::function<void()>;

    // A label whose identifier is not set stays empty.
    struct DisplayProperties {
        DialogOperation m_confirmationCallback; // called by the positive button
        DialogOperation m_declineCallback;      // called by the negative button
        LanguageStringIdentifier m_titleID{};
        LanguageStringIdentifier m_negativeButtonLabelID{};
        LanguageStringIdentifier m_positiveButtonLabelID{};
        LanguageStringIdentifier m_informationLabelID{};
        LanguageStringIdentifier m_confirmationLabelID{}; // an extra paragraph, hidden if not set
        bool m_buttonsEnabled = true;
        bool m_negativeButtonEnabled = true;
        bool m_closeButtonEnabled = true;
    };

    void OnShow(const DisplayProperties& settings);
    void SetProperties(const DisplayProperties& settings);
    void SetConfirmCallback(DialogOperation callback) { m_confirmCallback = std::move(callback); }

    const std::string& Title() const { return m_title; }
    void SetTitle(const std::string& title) { m_title = title; }
    bool HasTitle() const { return !m_title.empty(); }
    const std::string& NegativeButtonLabel() const { return m_negativeButtonLabel; }
    void SetNegativeButtonLabel(const std::string& label) { m_negativeButtonLabel = label; }
    const std::string& PositiveButtonLabel() const { return m_posItiveButtonLabel; }
    void SetPositiveButtonLabel(const std::string& label) { m_posItiveButtonLabel = label; }
    bool ButtonsEnabled() const { return m_buttonsEnabled; }
    void SetButtonsEnabled(bool enabled) { m_buttonsEnabled = enabled; }
    bool NegativeButtonEnabled() const { return m_negativeButtonEnabled; }
    void SetNegativeButtonEnabled(bool enabled) { m_negativeButtonEnabled = enabled; }
    bool CloseButtonEnabled() const { return m_closeButtonEnabled; }
    void SetCloseButtonEnabled(bool enabled) { m_closeButtonEnabled = enabled; }

    // The page's buttons close the dialog before calling these, so a callback may open the next dialog.
    void Confirm();
    void Decline();

private:
    std::string m_title;
    std::string m_negativeButtonLabel;
    std::string m_posItiveButtonLabel;
    std::string m_informationLabel;
    std::string m_confirmationLabel;
    bool m_buttonsEnabled = true;
    bool m_negativeButtonEnabled = true;
    bool m_closeButtonEnabled = true;
    DialogOperation m_confirmCallback;
    DialogOperation m_declineCallback;
    Ref<Object> m_confirmationContent;
};

} // namespace Zephrun
