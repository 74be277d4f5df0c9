#pragma once

#include "store/Vendor.h"
#include "ui/pages/DialogPage.h"

namespace Zephrun {

class ProductPriceHelper;

// Sells the second and the third slot for companion sprites.
class SpriteSlot : public DialogPage {
    REFLECTED
public:
    // Call this before the dialog is shown. `slotObj` has the slot's image, which then shows the slot open.
    void PrepareDialog(int32_t slotNum, Object* slotObj);
    void Show(const Value& parameters) override;
    void PurchaseButtonClicked();

    // Selects the price: 0 for the second slot and 1 for the third.
    int32_t CostIndex() const { return m_costIndex; }
    void SetCostIndex(int32_t index) { m_costIndex = index; }

private:
    // The purchase can end after this page has been unloaded, so its callback does not refer to the page.
    static Vendor::OnPurchaseComplete PurchaseCallback(int32_t slot, Ref<Object> slotObject);

    int32_t m_costIndex = 0;
    Ref<Object> m_slot2Title;
    Ref<Object> m_slot2Desc;
    Ref<Object> m_slot3Title;
    Ref<Object> m_slot3Desc;
    Ref<ProductPriceHelper> m_priceHelper;
    int32_t m_slot = -1;
    Ref<Object> m_SlotObject;
    std::string m_productID{Vendor::ProductNames::SpriteInventorySlotProductName};
};

} // namespace Zephrun
