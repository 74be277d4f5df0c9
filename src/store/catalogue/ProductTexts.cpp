/*
 * Builds the text for the rings in a product, choosing it by which of the two kinds the product
 * contains.
 */
#include "store/catalogue/ProductTexts.h"

#include "platform/text/Format.h"
#include "shell/text/LanguageStringIdentifier.h"
#include "shell/text/PQLanguage.h"
#include "store/catalogue/VendorProduct.h"

namespace Zephrun {

std::string ProductTexts::DescribeRings(const VendorProduct& product, LanguageStringIdentifier goldText,
                                        LanguageStringIdentifier korrinText) {
    using TextId = LanguageStringIdentifier;
    // A kind that the product lacks counts as 0, which is what the tests below rely on.
    const int32_t gold = product.GetQuantityOfItem(Vendor::ProductItems::GoldRingsItemName);
    const int32_t korrin = product.GetQuantityOfItem(Vendor::ProductItems::KorrinRingsItemName);
    // The mixed text takes the Korrin rings as its first argument and the gold rings as its
    // second, so translations must number their placeholders in that order.
    if (gold > 0 && korrin > 0)
        return Format(PQLanguage::GetText(TextId::STORE_BUNDLE_DESCRIPTION_MIXED), ToText(korrin, ","),
                      ToText(gold, ","));
    if (gold > 0) return Format(PQLanguage::GetText(goldText), ToText(gold, ","));
    if (korrin > 0) return Format(PQLanguage::GetText(korrinText), ToText(korrin, ","));
    return PQLanguage::GetText(TextId::STORE_BUNDLE_DESCRIPTION_GENERIC);
}

} // namespace Zephrun
