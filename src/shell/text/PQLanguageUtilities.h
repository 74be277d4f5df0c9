#pragma once

#include "platform/objects/Component.h"
#include "platform/text/Format.h"

namespace Zephrun {

// Writes numbers with the marks that the language's table names.
class PQLanguageUtilities : public platform::Component {
    REFLECTED
public:
    // Digits in groups of three and exactly so many decimals.
    std::string FormatNumber(const platform::FormatArgument& number, int decimals = 0);

    // None before the first number was formatted; it stays when the table changes.
    const platform::NumberMarks* NumberFormatter() const {
        return m_numberFormatter ? &*m_numberFormatter : nullptr;
    }
    void InitialiseNumberFormatter();

    template <class E>
    static int GetEnumCount() {
        return static_cast<int>(platform::EnumerationOf<E>().Members().size());
    }

protected:
    void OnStart() override;

private:
    std::string m_separatorStringID = "NUMBER_SEPARATOR";
    std::string m_decimalSeparatorStringID = "DECIMAL_SEPARATOR";
    std::optional<platform::NumberMarks> m_numberFormatter;
};

} // namespace Zephrun
