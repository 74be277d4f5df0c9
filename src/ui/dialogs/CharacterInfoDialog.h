#pragma once

#include "shell/CharacterDefines.h"
#include "ui/pages/DialogPage.h"

namespace Zephrun {

// A dialog about one character. Its layout shows the content for each character in an event.
class CharacterInfoDialog : public DialogPage {
    REFLECTED
public:
    // Must be called by the code that opens the dialog. Characters without an event change nothing.
    void SetUpDialog(CharacterDefines::Type character);

private:
    CharacterDefines::Type m_character = CharacterDefines::Type::None;
    EventList m_onVelkoDialog;
    EventList m_onFenloDialog;
    EventList m_onBrakkaDialog;
    EventList m_onPellaDialog;
    EventList m_onWyndieDialog;
};

} // namespace Zephrun
