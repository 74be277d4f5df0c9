#include "screens/team/CharacterPurchase.h"

#include "platform/text/Format.h"
#include "profile/characters/CharacterUnLocks.h"
#include "shell/text/LanguageStringIdentifier.h"
#include "shell/text/PQLanguage.h"

namespace Zephrun {

DESCRIBE(CharacterPurchase, Component, RefreshTextFields, PurchaseCharacter, CancelPurchaseCharacter,
         m_characterTitle, m_characterCostQuestionMark, m_characterCost, m_characterJoinedTeam)

void CharacterPurchase::RefreshTextFields() {
    using enum LanguageStringIdentifier;
    const CharacterUnLocks& characters = *CharacterUnLocks::Instance();
    const std::string_view name = EnumName(characters.CurrentPurchaseCharacter());
    const int32_t cost = characters.CurrentCharacterCost();
    m_characterTitle = Format(PQLanguage::GetText(LABEL_PURCHASE_CHARACTER_1), name);
    m_characterCostQuestionMark = Format(PQLanguage::GetText(LABEL_PURCHASE_CHARACTER_2), cost);
    m_characterCost = ToText(cost, ",");
    m_characterJoinedTeam = Format(PQLanguage::GetText(LABEL_PURCHASE_JOINED_TEAM), name);
}

void CharacterPurchase::PurchaseCharacter() {
    CharacterUnLocks::PurchaseCharacter(CharacterUnLocks::Instance()->CurrentPurchaseCharacter(), true);
}

void CharacterPurchase::CancelPurchaseCharacter() { CharacterUnLocks::Instance()->CancelPurchaseCharacter(); }

} // namespace Zephrun
