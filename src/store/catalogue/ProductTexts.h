#pragma once

#include "shell/text/LanguageStringIdentifierFwd.h"

#include <string>

namespace Zephrun {

class VendorProduct;

class ProductTexts {
public:
    // Describes the rings in a product. The two texts are for a product with one kind only.
    static std::string DescribeRings(const VendorProduct& product, LanguageStringIdentifier goldText,
                                     LanguageStringIdentifier korrinText);
};

} // namespace Zephrun
