#pragma once

#include "core/Platform.h"

namespace platform {
class Image;
class Text;
} // namespace platform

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

private:
    std::vector<Ref<Object>> m_purchaseText;
    std::vector<Ref<Object>> m_restoreText;
    Ref<Image> m_productPicture;
    Ref<Text> m_productText; // the amount of rings, or else the product's name
};

} // namespace Zephrun
