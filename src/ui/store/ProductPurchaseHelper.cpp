/*
 * Forwards the button's press to Vendor with the product and cost index set on the component.
 */
#include "ui/store/ProductPurchaseHelper.h"

#include "store/Vendor.h"

namespace Zephrun {

DESCRIBE(ProductPurchaseHelper, Component, AttemptPurchase, m_productID, m_costIndex)

void ProductPurchaseHelper::AttemptPurchase() {
    Vendor::AttemptPurchase(m_productID, m_costIndex, true, nullptr);
}

} // namespace Zephrun
