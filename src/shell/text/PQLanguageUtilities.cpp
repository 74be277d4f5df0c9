#include "shell/text/PQLanguageUtilities.h"

#include "shell/text/PQLanguage.h"
#include "shell/text/PQLanguageStrings.h"

namespace Zephrun {

DESCRIBE(PQLanguageUtilities, platform::Component, m_separatorStringID, m_decimalSeparatorStringID)

void PQLanguageUtilities::OnStart() {
    Component::OnStart();
    PQLanguage::SetUtilities(this);
    InitialiseNumberFormatter();
}

std::string PQLanguageUtilities::FormatNumber(const platform::FormatArgument& number, int decimals) const {
    return platform::ToText(number, platform::Format("n{0}", decimals));
}

void PQLanguageUtilities::InitialiseNumberFormatter() const {
    const PQLanguageStrings* strings = PQLanguage::Strings();
    if (!strings) return;
    platform::NumberSeparators separators;
    // A table entry cannot be a single space, so "*" represents one.
    const auto read = [&](const std::string& identifier, std::string& mark) {
        if (std::optional<std::string> text = strings->GetString(identifier))
            mark = *text == "*" ? " " : *text;
    };
    read(m_separatorStringID, separators.Group);
    read(m_decimalSeparatorStringID, separators.Decimal);
    platform::SetNumberSeparators(std::move(separators));
}

} // namespace Zephrun
