#pragma once

#include "core/Platform.h"

namespace Zephrun {

// Buys a product when its button is pressed.
class ProductPurchaseHelper : public Component {
    REFLECTED
public:
    void AttemptPurchase();

private:
    std::string m_productID;
    int32_t m_costIndex = 0;
};

} // namespace Zephrun
