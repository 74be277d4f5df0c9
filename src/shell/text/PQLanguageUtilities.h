#pragma once

#include "platform/objects/Component.h"
#include "platform/text/Format.h"

namespace Zephrun {

// Formats numbers with the group and decimal separators from the language table.
class PQLanguageUtilities : public platform::Component {
    REFLECTED
public:
    // Groups the digits in threes and writes exactly `decimals` decimal places.
    std::string FormatNumber(const platform::FormatArgument& number, int decimals = 0);

    // Null until the first number is formatted. It is not updated when the table changes.
    const platform::NumberSeparators* NumberFormatter() const {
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
    std::optional<platform::NumberSeparators> m_numberFormatter;
};

} // namespace Zephrun
