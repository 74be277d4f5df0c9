#include "profile/inbox/InboxManager.h"

#include "analytics/Telemetry.h"
#include "core/events/PQEventDispatch.h"
#include "platform/Errors.h"
#include "profile/PlayerStateWriter.h"
#include "profile/prizes/PrizeManager.h"
#include "shell/text/PQLanguage.h"
#include "store/catalogue/VendorProduct.h"
#include "ui/pages/PageIdentifiers.h"

namespace Zephrun {

DESCRIBE(InboxManager, MonoSingleton<InboxManager>)
DESCRIBE_RECORD(InboxManager::InboxItem, TitleId, DescriptionId, DescriptionString, ProductId, RewardInteger,
                MessageID, MenuPage, MessageType, NewRank)

namespace {

// Local items have ids of 0 or less. The positive ones belong to the server's messages.
InboxManager::InboxItem AddLocalInboxItem(InboxManager::InboxItem item, PlayerStateWriter& writer) {
    item.MessageID = -writer.PlayerState.Instance().NextInboxId;
    writer.PlayerState.AddToInbox(item);
    writer.PlayerState.IncrementNextInboxId();
    return item;
}

// Returns the first item that was added.
InboxManager::InboxItem AddInboxPrize(InboxManager::InboxItem item, int32_t quantity,
                                      PlayerStateWriter& writer) {
    const VendorProduct* product = Vendor::GetProduct(item.ProductId);
    if (!product || product->Category() != VendorProduct::ProductCategory::PrizeBox) {
        item.RewardInteger = quantity;
        return AddLocalInboxItem(std::move(item), writer);
    }
    item.RewardInteger = 1;
    InboxManager::InboxItem first;
    for (int32_t box = 0; box < quantity; ++box) {
        InboxManager::InboxItem added = AddLocalInboxItem(item, writer);
        if (box == 0) first = std::move(added);
    }
    Telemetry::A2_BenefitGranted(*product, quantity, nullptr, ProvideContentSource::Reward, "Inbox");
    return first;
}

std::span<const InboxManager::InboxItem> LocalInboxItems() {
    const PlayerState* profile = PlayerState::Instance();
    if (!profile) return {};
    return profile->LocalInboxItems;
}

// Returns -1 if there is no such item.
template <class T>
int32_t FindLocalInboxItem(T InboxManager::InboxItem::*field, T value) {
    const auto items = LocalInboxItems();
    const auto found = std::ranges::find(items, value, field);
    return found == items.end() ? -1 : static_cast<int32_t>(found - items.begin());
}

} // namespace

// --- Adding items ---

void InboxManager::AddItem(LanguageStringIdentifier titleId, LanguageStringIdentifier descriptionId,
                           const std::string& productId, int32_t quantity) {
    PlayerStateWriter writer("Add Inbox Item");
    AddItem(titleId, descriptionId, productId, quantity, writer);
    writer.Dispose();
}

void InboxManager::AddItem(LanguageStringIdentifier titleId, LanguageStringIdentifier descriptionId,
                           const std::string& productId, int32_t quantity, PlayerStateWriter& writer) {
    InboxItem item;
    item.TitleId = static_cast<int32_t>(titleId);
    item.DescriptionId = static_cast<int32_t>(descriptionId);
    item.ProductId = productId;
    AddInboxPrize(std::move(item), quantity, writer);
}

InboxManager::InboxItem InboxManager::AddItem(LanguageStringIdentifier titleId,
                                              const std::string& descriptionString,
                                              const std::string& productId, int32_t quantity,
                                              PlayerStateWriter& writer) {
    InboxItem item;
    item.TitleId = static_cast<int32_t>(titleId);
    item.DescriptionString = descriptionString;
    item.ProductId = productId;
    return AddInboxPrize(std::move(item), quantity, writer);
}

void InboxManager::AddItem(LanguageStringIdentifier titleId, LanguageStringIdentifier descriptionId,
                           MenuPageIdentifier menuPage) {
    PlayerStateWriter writer("Add Inbox Item");
    AddItem(titleId, descriptionId, menuPage, writer);
    writer.Dispose();
}

void InboxManager::AddItem(LanguageStringIdentifier titleId, LanguageStringIdentifier descriptionId,
                           MenuPageIdentifier menuPage, PlayerStateWriter& writer) {
    InboxItem item;
    item.TitleId = static_cast<int32_t>(titleId);
    item.DescriptionId = static_cast<int32_t>(descriptionId);
    item.MenuPage = static_cast<int32_t>(menuPage);
    AddLocalInboxItem(std::move(item), writer);
}

// --- Reading and claiming ---

std::string InboxManager::InboxItem::GetTitleString() const {
    return PQLanguage::GetText(static_cast<LanguageStringIdentifier>(TitleId));
}
std::string InboxManager::InboxItem::GetDescriptionString() const {
    return DescriptionId ? PQLanguage::GetText(static_cast<LanguageStringIdentifier>(DescriptionId))
                         : DescriptionString;
}

int32_t InboxManager::NumItems() { return static_cast<int32_t>(LocalInboxItems().size()); }

InboxManager::InboxItem InboxManager::GetItem(int32_t index) {
    if (index < 0 || index >= NumItems()) throw OutOfRangeError(Format("The inbox has no item {0}", index));
    return LocalInboxItems()[index];
}

int32_t InboxManager::FindItemLinkedToMenuPage(MenuPageIdentifier page) {
    return FindLocalInboxItem(&InboxItem::MenuPage, static_cast<int32_t>(page));
}

void InboxManager::ClaimPrize(const InboxItem& item) {
    if (const int32_t index = FindLocalInboxItem(&InboxItem::MessageID, item.MessageID); index >= 0) {
        PrizeManager::ResetPrizeLog();
        PlayerStateWriter writer("Claim Inbox Item");
        if (!item.ProductId.empty())
            PrizeManager::AwardPrize(item.ProductId, item.RewardInteger, false, writer);
        writer.PlayerState.RemoveFromInbox(index);
        writer.Dispose();
    }
    PQEventDispatch::GenerateEvent(EventNames::OnInboxMessageClaimed, false);
}

} // namespace Zephrun
