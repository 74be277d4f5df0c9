#pragma once

#include "ui/binding/PropertyReference.h"

namespace platform {
class Text;
}

namespace Zephrun {

// Shows the price of a product and the icon of its currency. It refreshes when it is enabled; call
// RefreshFields() after a change to the data that it shows.
class ProductPriceHelper : public Component {
    REFLECTED
public:
    enum class ProductIDSource : int32_t { Property = 0, ProductName = 1 };
    enum class CostIndexSource : int32_t { Property = 0, CostIndex = 1 };

    const std::string& ProductID() const { return m_productID; }
    void SetProductID(const std::string& productId) { m_productID = productId; }
    ProductIDSource PIDSource() const { return m_PIDSource; }
    void SetPIDSource(ProductIDSource source) { m_PIDSource = source; }
    int32_t CostIndex() const { return m_costIndex; }
    void SetCostIndex(int32_t index) { m_costIndex = index; }
    CostIndexSource CostIDSource() const { return m_costIndexSource; }
    void SetCostIDSource(CostIndexSource source) { m_costIndexSource = source; }

    // An unknown product keeps the last price.
    void RefreshFields();
    void OnUpdate();

protected:
    void OnEnable() override { RefreshFields(); }

private:
    ProductIDSource m_PIDSource = ProductIDSource::ProductName;
    std::string m_productID;
    PropertyReference m_productIDreference; // used if the source is Property
    CostIndexSource m_costIndexSource = CostIndexSource::CostIndex;
    int32_t m_costIndex = 0;
    PropertyReference m_costIndexReference; // used if the source is Property
    Ref<Text> m_priceLable;
    Ref<Object> m_korrinRingIcon;
    Ref<Object> m_goldRingIcon;
    bool m_liveUpdate = false; // whether OnUpdate() refreshes
};

} // namespace Zephrun
