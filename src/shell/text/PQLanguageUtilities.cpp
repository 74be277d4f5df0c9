#include "shell/text/PQLanguageUtilities.h"

#include "shell/text/PQLanguage.h"
#include "shell/text/PQLanguageStrings.h"

namespace Zephrun {

DESCRIBE(PQLanguageUtilities, platform::Component, m_separatorStringID, m_decimalSeparatorStringID)

void PQLanguageUtilities::OnStart() {
    Component::OnStart();
    PQLanguage::SetUtilities(this);
    // Not read yet, because the save brings back the server's texts later.
    platform::SetNumberSeparators(InitialiseNumberFormatter);
}

std::string PQLanguageUtilities::FormatNumber(const platform::FormatArgument& number, int decimals) const {
    return platform::ToText(number, platform::Format("n{0}", decimals));
}

platform::NumberSeparators PQLanguageUtilities::InitialiseNumberFormatter() {
    platform::NumberSeparators separators;
    const PQLanguageStrings* strings = PQLanguage::Strings();
    const PQLanguageUtilities* utilities = PQLanguage::Utilities();
    if (!strings || !utilities) return separators;
    // A table entry cannot be a single space, so "*" represents one.
    const auto read = [&](const std::string& identifier, std::string& mark) {
        if (std::optional<std::string> text = strings->GetString(identifier))
            mark = *text == "*" ? " " : *text;
    };
    read(utilities->m_separatorStringID, separators.Group);
    read(utilities->m_decimalSeparatorStringID, separators.Decimal);
    return separators;
}

} // namespace Zephrun
