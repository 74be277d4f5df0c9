#pragma once

#include "core/Platform.h"
#include "shell/CharacterDefines.h"
#include "shell/text/LanguageStringIdentifierFwd.h"

namespace Zephrun {

// The content of the dialog "upgrade_confirm", which reveals a character that has joined the team or has been
// upgraded. DialogConfirmedPurchaseHelper opens it.
class DialogConfirmedPurchase : public Component {
    REFLECTED
public:
    struct DisplayProperties {
        DisplayProperties();

        LanguageStringIdentifier m_characterSpriteLabelID;
        LanguageStringIdentifier m_subTitleID;
        LanguageStringIdentifier m_Ability1NameID;
        LanguageStringIdentifier m_Ability1DescID;
        LanguageStringIdentifier m_Ability2NameID;
        LanguageStringIdentifier m_Ability2DescID;
        float m_upgradeNumber = -1; // the new score multiplier; negative for a character that has just joined
        bool m_evolve = false;
        CharacterDefines::Type m_character = CharacterDefines::Type::None;
    };

    void OnShow(const DisplayProperties& settings) { SetProperties(settings); }
    void SetProperties(const DisplayProperties& properties);
    void ShowCharacterImage();

private:
    void DescribeNewMember(const DisplayProperties& properties);
    void DescribeUpgrade(const DisplayProperties& properties);

    std::string m_subTitleText;
    std::string m_AbilityTitle1;
    std::string m_AbilityDescription1;
    std::string m_AbilityTitle2;
    std::string m_AbilityDescription2;
    CharacterDefines::Type m_character = CharacterDefines::Type::None;

    Ref<Object> m_title;
    Ref<Object> m_subTitle;
    Ref<Object> m_AbilityName1;
    Ref<Object> m_AbilityDesc1;
    Ref<Object> m_AbilityName2;
    Ref<Object> m_AbilityDesc2;
};

} // namespace Zephrun
