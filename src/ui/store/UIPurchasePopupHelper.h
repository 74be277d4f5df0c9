#pragma once

#include "core/Platform.h"
#include "platform/drawing/pictures/Picture.h"

namespace Zephrun {

class VendorProduct;

// The content of the dialog "purchase_confirmed": the product, and the texts of a new purchase or of a
// restored one.
class UIPurchasePopupHelper : public Component {
    REFLECTED
public:
    static void OpenDialog(const VendorProduct& product, const Value& isRestored = {});

    // A purchase without real money sends no data.
    void OnShow() { OnShow(false); }
    void OnShow(bool isRestored);

    // The last purchase. It can change while the dialog is open: after the missing rings comes the product
    // that they were bought for.
    const std::shared_ptr<Picture>& ProductPicture() const;
    // The amount of rings, or else the product's name.
    const std::string& ProductText() const;

private:
    std::vector<Ref<Object>> m_purchaseText;
    std::vector<Ref<Object>> m_restoreText;
};

} // namespace Zephrun
