#pragma once

#include "ui/dialogs/ServerAnswerWait.h"
#include "ui/pages/DialogPage.h"

#include <set>

namespace platform {
class InputField;
class Text;
} // namespace platform

namespace Zephrun {

struct CheckNameResponse;

// Changes the name that other players see. The server has to accept it.
class ChangeNameDialog : public DialogPage {
    REFLECTED
public:
    void Show(const Value& parameters) override;
    void Hide() override;

    // Takes the typed name. One with a forbidden word is replaced by the previous one, and the button then
    // explains why.
    void EndEditing(const std::string& newName);
    // Called by the button.
    void SetName();
    // While the server checks the name, the dialog cannot be closed: a player who has left it would not learn
    // that the name was refused.
    bool IsChecking() const { return m_wait.IsWaiting(); }
    bool CanClose() const { return !IsChecking(); }

protected:
    void OnCreate() override;
    void OnFrame() override;

private:
    void Event_ChangeNameResponse(const CheckNameResponse& response);
    void LoadSensitiveNames();
    static std::string CurrentName();
    void ShowName(const std::string& name);

    Ref<Text> m_userName;
    Ref<InputField> m_nameInput;
    std::string m_changeName;    // the last accepted input
    std::string m_forbiddenName; // the last input, if it has a forbidden word
    std::string SensitiveFile = "Sensitive/Sensitive";
    std::set<std::string> m_SensitiveName;
    ServerAnswerWait m_wait;
};

} // namespace Zephrun
