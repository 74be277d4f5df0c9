/*
 * Shows the player's own code and collects a friend's code in m_friendCode. EndEditing and
 * ForceToUppercase copy the typed text there, and AddFriendCode sends what is stored, not what the
 * field holds.
 */
#include "ui/dialogs/PlayerCodeDialog.h"

#include "platform/interface/InputField.h"
#include "platform/interface/Text.h"
#include "server/ServerDispatch.h"
#include "server/friends/FriendRequestManager.h"
#include "shell/text/LanguageStringIdentifier.h"
#include "ui/dialogs/DialogGeneralInformationHelper.h"

namespace Zephrun {

DESCRIBE(PlayerCodeDialog, DialogPage, EndEditing, ForceToUppercase, AddFriendCode, Cancel,
         IsChangeNameAvailable, m_userCode, m_friendCodeText, m_friendCodeInput)

namespace {

// Converts to upper case before testing, so 'a' is accepted as 'A'. Anything but A to Z and 0 to
// 9, such as '-', gives 0.
char32_t TakeCodeCharacter(char32_t typed) {
    const char32_t letter = ToUpper(typed);
    return (letter >= 'A' && letter <= 'Z') || (letter >= '0' && letter <= '9') ? letter : 0;
}

} // namespace

void PlayerCodeDialog::OnCreate() {
    DialogPage::OnCreate();
    if (m_friendCodeInput) m_friendCodeInput->characterFilter = &TakeCodeCharacter;
}

void PlayerCodeDialog::Show(const Value& parameters) {
    DialogPage::Show(parameters);
    if (m_userCode) m_userCode->text = ServerDispatch::FriendCode();
    // The flag survives closing, so without this reset EndEditing would ignore all input after one
    // cancel.
    m_cancel = false;
    if (m_friendCodeInput) m_friendCodeInput->Focus();
}

void PlayerCodeDialog::Cancel() {
    // Set before Close(), so that an end of editing caused by the closing does not store the text.
    m_cancel = true;
    Close();
}

void PlayerCodeDialog::ShowCode() {
    if (m_friendCodeText) m_friendCodeText->text = m_friendCode;
    if (m_friendCodeInput) m_friendCodeInput->SetValue(m_friendCode);
}

void PlayerCodeDialog::EndEditing(const std::string& code) {
    // Cancelled or empty input leaves the code stored earlier as it was.
    if (!m_friendCodeInput || m_cancel || m_friendCodeInput->WasCancelled() || code.empty()) return;
    m_friendCode = code;
    if (m_friendCodeText) m_friendCodeText->text = code;
}

void PlayerCodeDialog::ForceToUppercase() {
    if (!m_friendCodeInput) return;
    m_friendCode = ToUpper(m_friendCodeInput->value());
    ShowCode();
}

void PlayerCodeDialog::AddFriendCode() {
    if (m_friendCode.empty()) {
        if (m_friendCodeInput) m_friendCodeInput->Focus(); // the tap has taken it
        return;
    }
    // Compares with the code on display. The player's own code is never sent, and it is cleared so
    // that it is not there when the dialog opens again.
    if (m_userCode && m_friendCode == m_userCode->text) {
        m_friendCode.clear();
        ShowCode();
        Close();
        DialogGeneralInformationHelper::ShowMessage(LanguageStringIdentifier::LABEL_ADD_FRIEND,
                                                    LanguageStringIdentifier::LABEL_FRIEND_ERROR, true);
        return;
    }
    // The two receivers are independent: if one does not exist, the other still gets the code.
    if (ServerDispatch::NotNull()) ServerDispatch::Instance()->RequestAddCustomFriend(m_friendCode);
    if (FriendRequestManager::NotNull()) FriendRequestManager::Instance()->AddRequest(m_friendCode);
    Close();
}

bool PlayerCodeDialog::IsChangeNameAvailable() const { return ServerDispatch::IsChangeNameAvailable(); }

} // namespace Zephrun
