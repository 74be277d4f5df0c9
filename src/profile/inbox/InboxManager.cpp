#include "profile/inbox/InboxManager.h"

#include "analytics/Telemetry.h"
#include "profile/PlayerStateWriter.h"
#include "store/ProvideContentSource.h"
#include "store/catalogue/VendorProduct.h"

namespace Zephrun {

DESCRIBE_RECORD(InboxManager::InboxItem, TitleId, DescriptionId, DescriptionString, ProductId, RewardInteger,
                MessageID, MenuPage, MessageType, NewRank)

namespace {

// Local items have ids of 0 or less. The positive ones belong to the server's messages.
void AddLocalInboxItem(InboxManager::InboxItem item, PlayerStateWriter& writer) {
    item.MessageID = -PlayerState::Instance()->NextInboxId;
    writer.PlayerState.AddToInbox(std::move(item));
    writer.PlayerState.IncrementNextInboxId();
}

} // namespace

void InboxManager::AddItem(LanguageStringIdentifier titleId, LanguageStringIdentifier descriptionId,
                           const std::string& productId, int32_t quantity) {
    InboxItem item;
    item.TitleId = static_cast<int32_t>(titleId);
    item.DescriptionId = static_cast<int32_t>(descriptionId);
    item.ProductId = productId;

    PlayerStateWriter writer("Add Inbox Item");
    const VendorProduct* product = Vendor::GetProduct(productId);
    if (product && product->Category() == VendorProduct::ProductCategory::PrizeBox) {
        item.RewardInteger = 1;
        for (int32_t box = 0; box < quantity; ++box) AddLocalInboxItem(item, writer);
        Telemetry::A2_BenefitGranted(*product, quantity, nullptr, ProvideContentSource::Reward, "Inbox");
    } else {
        item.RewardInteger = quantity;
        AddLocalInboxItem(item, writer);
    }
    writer.Dispose();
}

} // namespace Zephrun
