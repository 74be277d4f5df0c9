#include "store/catalogue/ProductTexts.h"

#include "platform/text/Format.h"
#include "shell/text/LanguageStringIdentifier.h"
#include "shell/text/PQLanguage.h"
#include "store/catalogue/VendorProduct.h"

namespace Zephrun {

std::string ProductTexts::DescribeRings(const VendorProduct& product, LanguageStringIdentifier goldText,
                                        LanguageStringIdentifier korrinText) {
    using TextId = LanguageStringIdentifier;
    const int32_t gold = product.GetQuantityOfItem(Vendor::ProductItems::GoldRingsItemName);
    const int32_t korrin = product.GetQuantityOfItem(Vendor::ProductItems::KorrinRingsItemName);
    const std::string goldAmount = ToText(gold, "n0");
    const std::string korrinAmount = ToText(korrin, "n0");
    if (gold > 0 && korrin > 0)
        return Format(PQLanguage::GetText(TextId::STORE_BUNDLE_DESCRIPTION_MIXED), korrinAmount, goldAmount);
    if (gold > 0) return Format(PQLanguage::GetText(goldText), goldAmount);
    if (korrin > 0) return Format(PQLanguage::GetText(korrinText), korrinAmount);
    return PQLanguage::GetText(TextId::STORE_BUNDLE_DESCRIPTION_GENERIC);
}

} // namespace Zephrun
