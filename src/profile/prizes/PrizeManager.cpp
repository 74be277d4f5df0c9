#include "profile/prizes/PrizeManager.h"

#include "core/log/PQOutput.h"
#include "profile/prizes/PrizeBoxManager.h"
#include "shell/text/PQLanguage.h"
#include "store/catalogue/VendorProduct.h"
#include "ui/dialogs/SpriteDropDialog.h"
#include "ui/pages/PageIdentifiers.h"
#include "ui/stacks/DialogSystem.h"

namespace Zephrun {

DESCRIBE(PrizeManager, MonoSingleton<PrizeManager>)

void PrizeManager::AwardPrizeType(const std::string& productId, int32_t prizeValue, PlayerStateWriter& writer,
                                  bool showPopup) {
    using Category = VendorProduct::ProductCategory;
    const VendorProduct* product = Vendor::GetProduct(productId);
    if (!product) return PQOutput::LogError(Format("AwardPrizeType - product {0} not found!", productId));
    // A character that the player has already is worth its price.
    if (!Vendor::AreAllItemsRewardable(productId))
        return AwardPrizeType(std::string(Vendor::ProductNames::KorrinRingProductName),
                              product->CalculateCost(0).m_cost, writer, showPopup);

    const auto context = std::make_shared<Vendor::RewardContext>(productId, prizeValue);
    if (NotNull()) {
        const int32_t quantity = product->Category() == Category::VIP
                                     ? product->GetQuantityOfItem(Vendor::ProductItems::VIPModeItemName)
                                     : prizeValue;
        Instance()->m_prizeLog.push_back({productId, quantity, context});
    }
    const bool revealsSprite = showPopup && product->Category() == Category::Sprite;
    Vendor::RewardContent(*context, writer, revealsSprite ? &AwardSpritePopup : Vendor::OnPurchaseComplete(),
                          "Prize" + productId);
}

bool PrizeManager::AwardSpritePopup(bool success, PlayerStateWriter*, Vendor::VendorContext* context) {
    const auto* sprite = context ? std::get_if<std::shared_ptr<SpriteInstance>>(&context->Metadata) : nullptr;
    if (!success || !sprite || !*sprite) return true;
    DialogSystem::Instance()->EnqueuePage(DialogPageIdentifier::sprite_drop_dialog,
                                          Value::Of(SpriteDropDialog::Prize{*sprite}));
    return true;
}

void PrizeManager::ResetPrizeLog() {
    if (NotNull()) Instance()->m_prizeLog.clear();
}

std::shared_ptr<Picture> PrizeManager::ProductIdToPrizeImage(std::string_view productId) {
    return PrizeBoxManager::GetPrizeBoxSprite(productId);
}
std::string PrizeManager::ProductIdToPrizeText(std::string_view productId) {
    return PrizeBoxManager::GetPrizeBoxName(productId);
}
LanguageStringIdentifier PrizeManager::ProductIdToPrizeTextIdentifier(std::string_view productId) {
    return PrizeBoxManager::GetPrizeBoxNameIdentifier(productId);
}

std::shared_ptr<Picture> PrizeManager::FindPicture(std::string_view productId) {
    if (auto box = ProductIdToPrizeImage(productId)) return box;
    const VendorProduct* product = Vendor::GetProduct(productId);
    return product ? product->StoreImage() : nullptr;
}
std::string PrizeManager::FindName(std::string_view productId) {
    if (std::string box = ProductIdToPrizeText(productId); !box.empty()) return box;
    const VendorProduct* product = Vendor::GetProduct(productId);
    return product ? PQLanguage::GetText(product->StoreDescription()) : "";
}

} // namespace Zephrun
