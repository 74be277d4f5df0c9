#include "store/purchases/PurchaseButton.h"

#include "store/catalogue/VendorProduct.h"

namespace Zephrun {

DESCRIBE(PurchaseButton, Component, ProductID, SetProductID, KorrinRings, Rings, m_productID)

int32_t PurchaseButton::KorrinRings() const {
    return GetProductItemQuantity(m_productID, Vendor::ProductItems::KorrinRingsItemName);
}

int32_t PurchaseButton::Rings() const {
    return GetProductItemQuantity(m_productID, Vendor::ProductItems::GoldRingsItemName);
}

int32_t PurchaseButton::GetProductItemQuantity(std::string_view productID, std::string_view itemID) {
    const VendorProduct* product = Vendor::GetProduct(productID);
    return product ? product->GetQuantityOfItem(itemID) : 0;
}

} // namespace Zephrun
