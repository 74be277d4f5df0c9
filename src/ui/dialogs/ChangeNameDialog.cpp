#include "ui/dialogs/ChangeNameDialog.h"

#include "core/events/PQEventDispatch.h"
#include "core/text/StringExtensions.h"
#include "platform/data/Resources.h"
#include "platform/interface/InputField.h"
#include "platform/interface/Text.h"
#include "server/ServerDispatch.h"
#include "server/friends/BXPluginSocial.h"
#include "server/records/SessionRecords.h"
#include "shell/text/LanguageStringIdentifier.h"
#include "shell/text/PQLanguage.h"
#include "ui/dialogs/DialogGeneralInformationHelper.h"

#include <sstream>

namespace Zephrun {

DESCRIBE(ChangeNameDialog, DialogPage, EndEditing, SetName, IsChecking, CanClose, m_userName, m_nameInput,
         SensitiveFile, Event_ChangeNameResponse)

namespace {

LanguageStringIdentifier ExplainRefusal(int32_t result) {
    return result == static_cast<int32_t>(CheckNameResponse::CheckFlags::Exists)
               ? LanguageStringIdentifier::LABEL_NAME_EXISTS
               : LanguageStringIdentifier::LABEL_NAME_PROFANITY;
}

} // namespace

void ChangeNameDialog::OnCreate() {
    DialogPage::OnCreate();
    PQEventDispatch::RegisterInterest(EventNames::ChangeNameResponse, this);
}

void ChangeNameDialog::Show(const Value& parameters) {
    DialogPage::Show(parameters);
    ShowName(m_changeName = CurrentName());
    m_wait = {};
    LoadSensitiveNames();
}

void ChangeNameDialog::Hide() {
    m_SensitiveName.clear();
    DialogPage::Hide();
}

std::string ChangeNameDialog::CurrentName() {
    const std::string name = ServerDispatch::CustomName();
    if (!name.empty() && name != "-") return name;
    const std::shared_ptr<BXSocialUser> user = BXPluginSocial::Me();
    return user ? user->name : std::string();
}

// A player without a name is shown as "me", which is no name to edit or to send.
void ChangeNameDialog::ShowName(const std::string& name) {
    if (m_userName)
        m_userName->text =
            name.empty() ? PQLanguage::GetText(LanguageStringIdentifier::LABEL_YOUR_SCORE) : name;
    if (m_nameInput) m_nameInput->SetValue(name);
}

// One word per line.
void ChangeNameDialog::LoadSensitiveNames() {
    m_SensitiveName.clear();
    std::istringstream lines(Resources::LoadText(SensitiveFile).value_or(""));
    for (std::string word; std::getline(lines, word);) {
        std::erase(word, '\r');
        if (!word.empty()) m_SensitiveName.insert(word);
    }
}

void ChangeNameDialog::EndEditing(const std::string& newName) {
    m_forbiddenName.clear();
    if (!m_nameInput || m_nameInput->WasCancelled() || StringExtensions::IsBlank(newName)) return;
    const bool isForbidden = std::ranges::any_of(
        m_SensitiveName, [&](const std::string& word) { return newName.find(word) != std::string::npos; });
    (isForbidden ? m_forbiddenName : m_changeName) = newName;
    ShowName(m_changeName);
}

void ChangeNameDialog::SetName() {
    if (!m_forbiddenName.empty()) {
        // The field has it again after the message, so that the player can correct it.
        m_nameInput->SetValue(m_forbiddenName);
        return DialogGeneralInformationHelper::ShowMessage(LanguageStringIdentifier::LABEL_NAME_REJECTED,
                                                           LanguageStringIdentifier::LABEL_NAME_PROFANITY,
                                                           false);
    }
    if (m_changeName.empty() || (m_nameInput && StringExtensions::IsBlank(m_nameInput->value())))
        return ShowName(m_changeName);
    ServerDispatch::RequestChangeName(m_changeName);
    m_wait.Begin();
}

void ChangeNameDialog::Event_ChangeNameResponse(const CheckNameResponse& response) {
    m_wait.SetResult(response.m_result);
}

void ChangeNameDialog::OnFrame() {
    DialogPage::OnFrame();
    m_wait.Update(LanguageStringIdentifier::LABEL_CHANGE_NAME, LanguageStringIdentifier::LABEL_NAME_REJECTED,
                  &ExplainRefusal);
}

} // namespace Zephrun
