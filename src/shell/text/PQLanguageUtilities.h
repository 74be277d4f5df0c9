#pragma once

#include "platform/objects/Component.h"
#include "platform/text/Format.h"

namespace Zephrun {

// Takes the separators of numbers from the language table. From then on, every number that the player reads
// has them.
class PQLanguageUtilities : public platform::Component {
    REFLECTED
public:
    static constexpr int StartOrder = 1; // after PQLanguageStrings has loaded the table

    // Groups the digits in threes and writes exactly `decimals` decimal places.
    std::string FormatNumber(const platform::FormatArgument& number, int decimals = 0) const;

    template <class E>
    static int GetEnumCount() {
        return static_cast<int>(platform::EnumerationOf<E>().Members().size());
    }

protected:
    void OnStart() override;

private:
    void InitialiseNumberFormatter() const;

    std::string m_separatorStringID = "NUMBER_SEPARATOR";
    std::string m_decimalSeparatorStringID = "DECIMAL_SEPARATOR";
};

} // namespace Zephrun
