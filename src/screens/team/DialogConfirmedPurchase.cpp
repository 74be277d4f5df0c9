#include "screens/team/DialogConfirmedPurchase.h"

#include "shell/text/LanguageStringIdentifier.h"

namespace Zephrun {

DialogConfirmedPurchase::DisplayProperties::DisplayProperties()
    : m_characterSpriteLabelID(LanguageStringIdentifier::NAME_VELKO),
      m_subTitleID(LanguageStringIdentifier::LABEL_UPGRADE_INFO),
      m_Ability1NameID(m_subTitleID),
      m_Ability1DescID(m_subTitleID),
      m_Ability2NameID(m_subTitleID),
      m_Ability2DescID(m_subTitleID) {}

} // namespace Zephrun
