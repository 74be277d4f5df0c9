#pragma once

#include "core/Platform.h"

namespace platform {
class Text;
}

namespace Zephrun {

// The content of the dialog "delete_user_data". The player confirms twice, the second time only after the
// ReadingTime of the warning. Then the profile is deleted and the game quits.
class DialogDeleteUserData : public Component {
    REFLECTED
public:
    DialogDeleteUserData();
    void ClearData(); // the button that confirms
    void SetDlgContextDesc(const std::string& title, std::string_view context);
    // Replaces tabs by indents, and "\n" in the data by line breaks.
    static std::string TransformString(std::string_view text);

protected:
    void OnStart() override;

private:
    Routine DeleteAndQuit();

    Ref<Text> TitleDesc;
    Ref<Text> RelieveItemText;
    std::string First_title_desc;
    std::string First_context_desc;
    std::string Affirm_title_desc;
    // {0} and {1} are the mail address and the telephone number for questions.
    std::string Affirm_context_desc;
    bool IsConfirm = false; // the warning is shown
    bool m_isDeleting = false;
};

} // namespace Zephrun
