#include "shell/text/PQLanguageUtilities.h"

#include "shell/text/PQLanguage.h"
#include "shell/text/PQLanguageStrings.h"

namespace Zephrun {

DESCRIBE(PQLanguageUtilities, platform::Component, m_separatorStringID, m_decimalSeparatorStringID)

void PQLanguageUtilities::OnStart() {
    Component::OnStart();
    PQLanguage::SetUtilities(this);
}

std::string PQLanguageUtilities::FormatNumber(const platform::FormatArgument& number, int decimals) {
    if (!m_numberFormatter) InitialiseNumberFormatter();
    return platform::ToText(number, platform::Format("n{0}", decimals), *m_numberFormatter);
}

void PQLanguageUtilities::InitialiseNumberFormatter() {
    m_numberFormatter = platform::EnglishSeparators;
    const PQLanguageStrings* strings = PQLanguage::Strings();
    if (!strings) return;
    // A table entry cannot be a single space, so "*" represents one.
    const auto read = [&](const std::string& identifier, std::string& mark) {
        if (std::optional<std::string> text = strings->GetString(identifier))
            mark = *text == "*" ? " " : *text;
    };
    read(m_separatorStringID, m_numberFormatter->Group);
    read(m_decimalSeparatorStringID, m_numberFormatter->Decimal);
}

} // namespace Zephrun
