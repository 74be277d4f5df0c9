#include "shell/text/PQLanguageState.h"

#include "shell/text/PQLanguage.h"
#include "shell/text/PQLanguageStrings.h"

DESCRIBE_ENUM(Zephrun::PQLanguageState::Language, English_UK, English_US, French, Italian, German, Spanish,
              Portuguese, Portuguese_Brazil, Russian, Korean, Chinese_Simplified, Japanese,
              Chinese_Traditional)
DESCRIBE_ENUM(Zephrun::PQLanguageState::Locale, Other, US, Brazil, Japan, Korea, China, Noof)

namespace Zephrun {

DESCRIBE(PQLanguageState, platform::Component, m_supportedLanguages, m_supportedLocales, m_defaultLanguage,
         m_defaultLocale)

namespace {

template <class Flag>
bool HasAllFlags(int32_t set, Flag flags) {
    return (set & static_cast<int32_t>(flags)) == static_cast<int32_t>(flags);
}

} // namespace

void PQLanguageState::OnCreate() {
    Component::OnCreate();
    PQLanguage::SetState(this);
    m_currentLocale = ValidateSelectedLocale(CalculateLocale());
    m_currentCountry = GetCurrentCountry();
}

std::string_view PQLanguageState::GetExtension(Language language) {
    switch (language) {
    case Language::English_UK:
        return "uk";
    case Language::English_US:
        return "us";
    case Language::French:
        return "fr";
    case Language::Italian:
        return "it";
    case Language::German:
        return "ge";
    case Language::Spanish:
        return "sp";
    case Language::Portuguese:
        return "pr";
    case Language::Portuguese_Brazil:
        return "br";
    case Language::Russian:
        return "ru";
    case Language::Korean:
        return "kr";
    case Language::Japanese:
        return "ja";
    case Language::Chinese_Simplified:
    case Language::Chinese_Traditional:
        break;
    }
    return "chs";
}

PQLanguageState::Locale PQLanguageState::ValidateSelectedLocale(Locale locale) const {
    return HasAllFlags(m_supportedLocales, locale) ? locale : m_defaultLocale;
}

PQLanguageState::Language PQLanguageState::ValidateSelectedLanguage(Language language) const {
    switch (language) {
    case Language::English_UK:
        return CheckLanguageSupportFallThrough(language, Language::English_US);
    case Language::English_US:
        return CheckLanguageSupportFallThrough(language, Language::English_UK);
    case Language::Portuguese:
        return CheckLanguageSupportFallThrough(language, Language::Portuguese_Brazil);
    case Language::Portuguese_Brazil:
        return CheckLanguageSupportFallThrough(language, Language::Portuguese);
    default:
        const bool isOneLanguage = !platform::EnumName(language).empty();
        return isOneLanguage ? CheckLanguageSupportFallThrough(language, language) : language;
    }
}

PQLanguageState::Language PQLanguageState::CheckLanguageSupportFallThrough(Language first,
                                                                           Language second) const {
    if (HasAllFlags(m_supportedLanguages, first)) return first;
    return HasAllFlags(m_supportedLanguages, second) ? second : m_defaultLanguage;
}

void PQLanguageState::ForceCurrentLanguage(Language /*language*/) {
    if (PQLanguageStrings* strings = PQLanguage::Strings()) strings->ReloadAll();
}

} // namespace Zephrun
