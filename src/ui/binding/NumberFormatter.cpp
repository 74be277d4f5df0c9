#include "ui/binding/NumberFormatter.h"

#include "shell/text/PQLanguage.h"
#include "shell/text/PQLanguageUtilities.h"

namespace Zephrun {

DESCRIBE(NumberFormatter, ValueConverter<std::string>, Output, m_numberInput, m_decimalPlaces)

std::string NumberFormatter::Calculate() {
    if (!m_numberInput.IsValid()) return {};
    const int64_t number = m_numberInput.GetNumber();
    if (!m_cachedString.empty() && number == m_cachedValue) return m_cachedString;
    PQLanguageUtilities* utilities = PQLanguage::Utilities();
    m_cachedString = utilities ? utilities->FormatNumber(number, m_decimalPlaces) : ToText(number);
    m_cachedValue = number;
    return m_cachedString;
}

} // namespace Zephrun
