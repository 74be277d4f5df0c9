#include "shell/text/CachedNumbers.h"

#include "shell/text/PQLanguage.h"
#include "shell/text/PQLanguageUtilities.h"

namespace Zephrun {

template <class Number>
std::string CachedFormattedNumber<Number>::FormatLocalised(Number value, std::string_view format) {
    const PQLanguageUtilities* utilities = PQLanguage::Utilities();
    const platform::NumberSeparators* marks = utilities ? utilities->NumberFormatter() : nullptr;
    return platform::ToText(value, format, marks ? *marks : platform::EnglishSeparators);
}

template class CachedFormattedNumber<int32_t>;
template class CachedFormattedNumber<float>;

} // namespace Zephrun
