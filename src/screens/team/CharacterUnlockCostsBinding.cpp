/*
 * Writes the unlock requirement into a tile's text whenever the tile is enabled, and switches the
 * picture's material when the lock state is set.
 */
#include "screens/team/CharacterUnlockCostsBinding.h"

#include "platform/interface/Image.h"
#include "platform/interface/Text.h"
#include "platform/text/Format.h"
#include "runner/character/TeamSwapCharacterInformation.h"
#include "shell/text/LanguageStringIdentifier.h"
#include "shell/text/PQLanguage.h"

namespace Zephrun {

DESCRIBE(CharacterUnlockCostsBinding, Component, m_character, m_unlocksText, m_charImage, m_defaultMaterial,
         m_greyscaleMaterial, PurchaseCost, LevelUnlockedAt, PurchaseGroupEnable, IsLocked)

void CharacterUnlockCostsBinding::OnEnable() {
    const TeamSwapCharacterInformation* information = CharacterDefines::GetCharacterInfo(m_character);
    // The stored level counts from 0, so a stored 4 is shown as 5. Without information or a text
    // object, the tile keeps the text it has.
    if (!information || !m_unlocksText) return;
    // The player counts levels from 1.
    m_unlocksText->text = Format(PQLanguage::GetText(LanguageStringIdentifier::CHARACTER_UNLOCK_REQUIREMENTS),
                                 information->m_unlocksAtLevel + 1);
}

// The material follows the flag only through this setter. A tile without a picture just keeps the
// flag.
void CharacterUnlockCostsBinding::SetIsLocked(bool locked) {
    IsLocked = locked;
    if (m_charImage) m_charImage->material = locked ? m_greyscaleMaterial : m_defaultMaterial;
}

} // namespace Zephrun
