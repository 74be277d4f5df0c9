#include "ui/dialogs/CharacterInfoDialog.h"

namespace Zephrun {

DESCRIBE(CharacterInfoDialog, DialogPage, SetUpDialog, m_character, m_onVelkoDialog, m_onFenloDialog,
         m_onBrakkaDialog, m_onPellaDialog, m_onWyndieDialog)

void CharacterInfoDialog::SetUpDialog(CharacterDefines::Type character) {
    using enum CharacterDefines::Type;
    m_character = character;
    switch (character) {
    case Velko:
        return m_onVelkoDialog.Raise();
    case Fenlo:
        return m_onFenloDialog.Raise();
    case Brakka:
        return m_onBrakkaDialog.Raise();
    case Pella:
        return m_onPellaDialog.Raise();
    case Wyndie:
        return m_onWyndieDialog.Raise();
    default:
        break;
    }
}

} // namespace Zephrun
