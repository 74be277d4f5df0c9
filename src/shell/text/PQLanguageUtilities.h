#pragma once

#include "platform/objects/Component.h"
#include "platform/text/Format.h"

namespace Zephrun {

// Takes the separators of numbers from the language table.
class PQLanguageUtilities : public platform::Component {
    REFLECTED
public:
    static constexpr int StartOrder = 1; // after PQLanguageStrings has loaded the table

    // Groups the digits in threes and writes exactly `decimals` decimal places.
    std::string FormatNumber(const platform::FormatArgument& number, int decimals = 0) const;
    // Pass it to Format() or ToText() for formats such as "F1", which otherwise ignore the language.
    static const platform::NumberSeparators* NumberFormatter() { return &platform::PlayerNumberSeparators(); }

    template <class E>
    static int GetEnumCount() {
        return static_cast<int>(platform::EnumerationOf<E>().Members().size());
    }

protected:
    void OnStart() override;

private:
    static platform::NumberSeparators InitialiseNumberFormatter();

    std::string m_separatorStringID = "NUMBER_SEPARATOR";
    std::string m_decimalSeparatorStringID = "DECIMAL_SEPARATOR";
};

} // namespace Zephrun
