#pragma once

#include "core/Platform.h"

namespace Zephrun {

// Tells the bindings of a store page how many rings a product contains.
class PurchaseButton : public Component {
    REFLECTED
public:
    const std::string& ProductID() const { return m_productID; }
    void SetProductID(const std::string& productId) { m_productID = productId; }
    int32_t KorrinRings() const;
    int32_t Rings() const;
    // Returns 0 for an unknown product.
    static int32_t GetProductItemQuantity(std::string_view productID, std::string_view itemID);

private:
    std::string m_productID;
};

} // namespace Zephrun
