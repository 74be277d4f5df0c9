#pragma once

#include "ui/pages/DialogPage.h"

namespace platform {
class InputField;
class Text;
} // namespace platform

namespace Zephrun {

// Shows the player's own friend code, and adds a friend by theirs.
class PlayerCodeDialog : public DialogPage {
    REFLECTED
public:
    void Show(const Value& parameters) override;

    void EndEditing(const std::string& code);
    void ForceToUppercase();
    // Called by the buttons.
    void AddFriendCode();
    void Cancel();
    // False while the game is offline.
    bool IsChangeNameAvailable() const;

protected:
    void OnCreate() override;

private:
    void ShowCode();

    Ref<Text> m_userCode;
    Ref<Text> m_friendCodeText;
    Ref<InputField> m_friendCodeInput;
    std::string m_friendCode;
    bool m_cancel = false;
};

} // namespace Zephrun
