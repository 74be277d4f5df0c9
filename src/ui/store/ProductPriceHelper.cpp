/*
 * Resolves a product and a cost index, each from its own field or from a bound property, then
 * switches the currency icons and writes the price text. RefreshFields() resolves both again on
 * each call, so it picks up changed properties. OnUpdate() repeats the work only with live updates
 * on.
 */
#include "ui/store/ProductPriceHelper.h"

#include "platform/interface/Text.h"
#include "platform/objects/Object.h"
#include "store/catalogue/VendorProduct.h"

DESCRIBE_ENUM(Zephrun::ProductPriceHelper::ProductIDSource, Property, ProductName)
DESCRIBE_ENUM(Zephrun::ProductPriceHelper::CostIndexSource, Property, CostIndex)

namespace Zephrun {

DESCRIBE(ProductPriceHelper, Component, ProductID, SetProductID, CostIndex, SetCostIndex, RefreshFields,
         OnUpdate, m_PIDSource, m_productID, m_productIDreference, m_costIndexSource, m_costIndex,
         m_costIndexReference, m_priceLable, m_korrinRingIcon, m_goldRingIcon, m_liveUpdate)

void ProductPriceHelper::OnUpdate() {
    if (m_liveUpdate) RefreshFields();
}

void ProductPriceHelper::RefreshFields() {
    std::string productId = m_productID;
    if (m_PIDSource == ProductIDSource::Property && m_productIDreference.IsValid()) {
        Value value = m_productIDreference.Get();
        // If the value does not convert to a string, m_productID stays in use.
        if (PropertyReference::Convert(value, valueType<std::string>)) productId = *value.As<std::string>();
    }
    int32_t index = m_costIndex;
    // A negative number is raised to 0, so a property value of -1 gives index 0.
    if (m_costIndexSource == CostIndexSource::Property && m_costIndexReference.IsValid())
        index = static_cast<int32_t>(std::max<int64_t>(m_costIndexReference.GetNumber(), 0));

    const VendorProduct* product = Vendor::GetProduct(productId);
    if (!product) return;
    if (product->GetSupportsProductCostIndex(index)) {
        using Currency = VendorProduct::ProductCost::Type;
        const bool isInGame = !product->IsAppStoreProduct();
        // The cost is calculated only for in-game products. For an app store product, isInGame
        // turns both icons off, whatever the default currency is.
        const Currency currency = isInGame ? product->CalculateCost(index).m_type : Currency();
        if (m_goldRingIcon) m_goldRingIcon->SetActive(isInGame && currency == Currency::GoldRings);
        if (m_korrinRingIcon) m_korrinRingIcon->SetActive(isInGame && currency == Currency::KorrinRings);
    }
    if (m_priceLable) {
        m_priceLable->text =
            product->IsAppStoreProduct() ? product->GetProductPrice() : product->GetFormattedCost(index);
    }
}

} // namespace Zephrun
