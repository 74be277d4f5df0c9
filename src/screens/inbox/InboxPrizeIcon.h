#pragma once

#include "store/catalogue/VendorProduct.h"

namespace Zephrun {

// A small icon that shows one prize of a claim, with its amount or its name.
// PENDING: InboxPrizeIcon. Placeholder: it shows nothing.
class InboxPrizeIcon : public Component {
    REFLECTED
public:
    // Shows the icon of PrizeType, with PrizeText below it. Set the members first.
    void Refresh() {}

    VendorProduct::ProductCategory PrizeType{};
    std::string PrizeText;
    std::shared_ptr<Picture> CustomSprite; // for a sprite or a character
};

} // namespace Zephrun
