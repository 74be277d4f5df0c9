/*
 * Stores the picture and text of the latest purchase in shared state and opens the confirmation
 * dialog, whose component reads them back. The state is written before the page is shown, so the
 * page finds the new product. The restored flag travels separately, as the page's data, and
 * OnShow() uses it to choose the texts.
 */
#include "ui/store/UIPurchasePopupHelper.h"

#include "shell/flow/PauseSystem.h"
#include "shell/text/LanguageStringIdentifier.h"
#include "shell/text/PQLanguage.h"
#include "store/catalogue/ProductTexts.h"
#include "store/catalogue/VendorProduct.h"
#include "ui/pages/PageIdentifiers.h"
#include "ui/stacks/DialogSystem.h"

namespace Zephrun {

DESCRIBE(UIPurchasePopupHelper, Component, (OnShow), (OnShow, bool), m_purchaseText, m_restoreText,
         ProductPicture, ProductText)

namespace {

// One shared record serves all components, because OpenDialog() is static and has no component to
// write to.
struct LastPurchase {
    std::shared_ptr<Picture> Image;
    std::string Text;
};

} // namespace

void UIPurchasePopupHelper::OpenDialog(const VendorProduct& product, const Value& isRestored) {
    using enum LanguageStringIdentifier;
    // Rings of either kind make the text describe their amount; other products use their
    // translated store description.
    const bool hasRings = product.ContainsItems(Vendor::ProductItems::GoldRingsItemName, 1) ||
                          product.ContainsItems(Vendor::ProductItems::KorrinRingsItemName, 1);
    Engine::State<LastPurchase>() = {product.StoreImage(),
                                     hasRings ? ProductTexts::DescribeRings(product,
                                                                            STORE_BUNDLE_DESCRIPTION_GOLD_ALT,
                                                                            STORE_BUNDLE_DESCRIPTION_KRR_ALT)
                                              : PQLanguage::GetText(product.StoreDescription())};
    DialogSystem::Instance()->ShowPage(DialogPageIdentifier::purchase_confirmed, isRestored);
}

// The reference points into the shared record, so its content changes with the next OpenDialog().
const std::shared_ptr<Picture>& UIPurchasePopupHelper::ProductPicture() const {
    return Engine::State<LastPurchase>().Image;
}

const std::string& UIPurchasePopupHelper::ProductText() const { return Engine::State<LastPurchase>().Text; }

void UIPurchasePopupHelper::OnShow(bool isRestored) {
    if (PauseSystem::NotNull()) PauseSystem::Instance()->RequestPause(true);
    // Both lists are set each time, because the dialog may last have shown the other kind of
    // purchase.
    for (const Ref<Object>& text : m_purchaseText) {
        if (text) text->SetActive(!isRestored);
    }
    for (const Ref<Object>& text : m_restoreText) {
        if (text) text->SetActive(isRestored);
    }
}

} // namespace Zephrun
