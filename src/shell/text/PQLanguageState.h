#pragma once

#include "platform/objects/Component.h"

namespace Zephrun {

// Holds the current language, locale and country. This edition always uses Simplified Chinese.
class PQLanguageState : public platform::Component {
    REFLECTED
public:
    // Bit flags, so that one integer can hold a set of languages.
    enum class Language : int32_t {
        English_UK = 1,
        English_US = 2,
        French = 4,
        Italian = 8,
        German = 16,
        Spanish = 32,
        Portuguese = 64,
        Portuguese_Brazil = 128,
        Russian = 256,
        Korean = 512,
        Chinese_Simplified = 1024,
        Japanese = 2048,
        Chinese_Traditional = 4096
    };
    enum class Locale : int32_t {
        Other = 1,
        US = 2,
        Brazil = 4,
        Japan = 8,
        Korea = 16,
        China = 32,
        Noof = 33
    };

    static constexpr Language CurrentLanguage() { return Language::Chinese_Simplified; }
    Locale CurrentLocale() const { return m_currentLocale; }
    void SetCurrentLocale(Locale locale) { m_currentLocale = locale; }
    const std::string& CurrentCountry() const { return m_currentCountry; }
    void SetCurrentCountry(std::string country) { m_currentCountry = std::move(country); }

    static std::string GetCurrentCountry() { return "gb"; }
    static bool IsCountryValid(std::string_view /*country*/) { return true; }
    static Locale CalculateLocale() { return Locale::Other; }

    // Short codes that identify a language in file names.
    static std::string_view GetExtension(Language language = CurrentLanguage());
    static std::string_view GetExtensionGroup() { return "chs"; }

    Locale ValidateSelectedLocale(Locale locale) const;
    // Returns the language if it is supported. Otherwise falls back to the other variant of English or
    // Portuguese, then to the default. A value that is not a single language is returned unchanged.
    Language ValidateSelectedLanguage(Language language) const;
    Language CheckLanguageSupportFallThrough(Language first, Language second) const;

    // Reloads the language table. The argument is ignored, because this edition has only one language.
    static void ForceCurrentLanguage(Language language);

protected:
    void OnCreate() override;

private:
    Locale m_currentLocale = Locale::Other;
    std::string m_currentCountry = GetCurrentCountry();
    int32_t m_supportedLanguages = static_cast<int32_t>(Language::Chinese_Simplified);
    int32_t m_supportedLocales = static_cast<int32_t>(Locale::Other);
    Language m_defaultLanguage = Language::English_US;
    Locale m_defaultLocale = Locale::Other;
};

} // namespace Zephrun
