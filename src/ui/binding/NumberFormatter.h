#pragma once

#include "ui/binding/ValueConverter.h"

namespace Zephrun {

// Formats a number with the language's separators: <NumberFormatter m_numberInput="page.Rings"/>.
class NumberFormatter : public ValueConverter<std::string> {
    REFLECTED
public:
    std::string Calculate() override;

private:
    PropertyReference m_numberInput;
    int32_t m_decimalPlaces = 0;
    std::string m_cachedString;
    int64_t m_cachedValue = 0;
};

} // namespace Zephrun
