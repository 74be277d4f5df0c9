#include "screens/settings/DialogDeleteUserData.h"

#include "platform/files/SettingsFile.h"
#include "platform/interface/Text.h"
#include "platform/objects/Engine.h"
#include "platform/text/Format.h"
#include "profile/PlayerStateManager.h"

namespace Zephrun {

DESCRIBE(DialogDeleteUserData, Component, ClearData, TitleDesc, RelieveItemText, First_title_desc,
         First_context_desc, Affirm_title_desc, Affirm_context_desc)

void DialogDeleteUserData::OnStart() { SetDlgContextDesc(First_title_desc, First_context_desc); }

void DialogDeleteUserData::SetDlgContextDesc(const std::string& title, std::string_view context) {
    if (TitleDesc) TitleDesc->text = title;
    if (RelieveItemText) RelieveItemText->text = TransformString(context);
}

std::string DialogDeleteUserData::TransformString(std::string_view text) {
    std::string result;
    for (std::size_t i = 0; i < text.size(); ++i) {
        if (text[i] == '\t') {
            result += "\u00A0\u00A0\u00A0";
        } else if (text.substr(i).starts_with("\\n")) {
            result += '\n';
            ++i;
        } else {
            result += text[i];
        }
    }
    return result;
}

void DialogDeleteUserData::ClearData() {
    if (!std::exchange(IsConfirm, true)) {
        return SetDlgContextDesc(Affirm_title_desc,
                                 Format(Affirm_context_desc, SettingsFile::Get("support.privacyMail"),
                                        SettingsFile::Get("support.telephone")));
    }
    if (!std::exchange(m_isDeleting, true)) StartRoutine(DeleteAndQuit());
}

Routine DialogDeleteUserData::DeleteAndQuit() {
    RoutineHandle deletion = PlayerStateManager::Instance()->DebugClearEntirePlayerState();
    co_await deletion;
    co_await Seconds(0.5f);
    Engine::Get().Quit();
}

} // namespace Zephrun
