/*
 * Fills the dialog for one of two cases, told apart by the sign of m_upgradeNumber: a negative
 * number is a new member, any other an upgrade. SetProperties switches the parts on or off, lets
 * one of the two Describe methods build the texts, then stores the character and calls
 * ShowCharacterImage. That last step hands m_character to the objects below, so the character must
 * be stored before it.
 */
#include "screens/team/DialogConfirmedPurchase.h"

#include "platform/text/Format.h"
#include "runner/character/TeamSwapCharacterInformation.h"
#include "screens/team/CharacterSpecificContent.h"
#include "shell/text/LanguageStringIdentifier.h"
#include "shell/text/PQLanguage.h"

#include <cmath>

namespace Zephrun {

DESCRIBE(DialogConfirmedPurchase, Component, OnShow, ShowCharacterImage, m_subTitleText, m_AbilityTitle1,
         m_AbilityDescription1, m_AbilityTitle2, m_AbilityDescription2, m_character, m_title, m_subTitle,
         m_AbilityName1, m_AbilityDesc1, m_AbilityName2, m_AbilityDesc2)

DialogConfirmedPurchase::DisplayProperties::DisplayProperties()
    : m_characterSpriteLabelID(LanguageStringIdentifier::NAME_VELKO),
      m_subTitleID(LanguageStringIdentifier::LABEL_UPGRADE_INFO),
      m_Ability1NameID(m_subTitleID),
      m_Ability1DescID(m_subTitleID),
      m_Ability2NameID(m_subTitleID),
      m_Ability2DescID(m_subTitleID) {}

void DialogConfirmedPurchase::SetProperties(const DisplayProperties& properties) {
    const bool isNewMember = properties.m_upgradeNumber < 0;
    for (const Ref<Object>& part : {m_subTitle, m_AbilityDesc1, m_AbilityDesc2}) {
        if (part) part->SetActive(true);
    }
    // Both states are set explicitly, so a dialog that last showed an upgrade gets these parts
    // back for a new member.
    for (const Ref<Object>& part : {m_title, m_AbilityName1, m_AbilityName2}) {
        if (part) part->SetActive(isNewMember);
    }
    if (isNewMember)
        DescribeNewMember(properties);
    else
        DescribeUpgrade(properties);
    m_character = properties.m_character;
    ShowCharacterImage();
}

void DialogConfirmedPurchase::DescribeNewMember(const DisplayProperties& properties) {
    m_subTitleText = Format(PQLanguage::GetText(LanguageStringIdentifier::LABEL_CHARACTER_JOINED_TEAM),
                            PQLanguage::GetText(properties.m_characterSpriteLabelID));
    m_AbilityTitle1 = PQLanguage::GetText(properties.m_Ability1NameID);
    m_AbilityDescription1 = PQLanguage::GetText(properties.m_Ability1DescID);
    m_AbilityTitle2 = PQLanguage::GetText(properties.m_Ability2NameID);
    m_AbilityDescription2 = PQLanguage::GetText(properties.m_Ability2DescID);
}

// Leaves both ability titles as they were, because SetProperties has switched off m_AbilityName1
// and m_AbilityName2 in this case.
void DialogConfirmedPurchase::DescribeUpgrade(const DisplayProperties& properties) {
    // An evolution brings its own subtitle; for other upgrades the subtitle is built around the
    // name of the first ability.
    m_subTitleText = properties.m_evolve
                         ? PQLanguage::GetText(properties.m_subTitleID)
                         : Format(PQLanguage::GetText(LanguageStringIdentifier::LABEL_ABILITY_UPGRADED),
                                  PQLanguage::GetText(properties.m_Ability1NameID));
    // Turns the multiplier into its gain in percent: 1.25 gives 25, and 1.125 gives 12.5, which
    // becomes 12. Rounding also removes float error, as with 1.15, which comes out just below 15.
    const float percentage = std::nearbyint((properties.m_upgradeNumber - 1) * 100); // half to even
    m_AbilityDescription1 = Format(PQLanguage::GetText(properties.m_Ability1DescID),
                                   PQLanguage::GetText(properties.m_characterSpriteLabelID), percentage);
    m_AbilityDescription2 = PQLanguage::GetText(LanguageStringIdentifier::LABEL_CHARACTER_UPGRADE_TIP);
}

void DialogConfirmedPurchase::ShowCharacterImage() {
    if (auto* content = Get<CharacterSpecificContent>()) content->SetCharacter(m_character);
    for (auto* information : Owner().GetAllInSubtree<TeamSwapCharacterInformation>())
        information->UpdateCharacter(m_character);
    // Sent last, so that receivers which read the information objects find the new character in
    // them.
    Owner().SendToSubtree("OnCharacterChange", m_character);
}

} // namespace Zephrun
