/*
 * Presents two sources as one inbox: the items stored in the player's profile and the unclaimed
 * server messages held in the manager's caches. Indices run through the profile's items first and
 * then through the messages, and the sign of an item's message id tells the two apart. Events of
 * the message fetch and of the profile load rebuild the caches from the server's list, less the
 * messages that the profile records as claimed. A claim checks that the prize can be granted, then
 * takes the item out and grants the prize within one transaction.
 */
#include "profile/inbox/InboxManager.h"

#include "analytics/Telemetry.h"
#include "core/events/PQEventDispatch.h"
#include "core/log/PQOutput.h"
#include "core/save/PQPropertyStore.h"
#include "platform/Errors.h"
#include "platform/text/Parse.h"
#include "profile/PlayerStateWriter.h"
#include "profile/prizes/PrizeManager.h"
#include "server/ServerDispatchMessages.h"
#include "shell/text/LanguageStringIdentifier.h"
#include "shell/text/PQLanguage.h"
#include "store/catalogue/VendorProduct.h"
#include "store/events/EventsController.h"
#include "ui/pages/PageIdentifiers.h"

#include <array>
#include <ranges>

namespace Zephrun {

DESCRIBE(InboxManager, MonoSingleton<InboxManager>, Event_OnInboxMessagesFetched,
         Event_OnInboxMessagesHasNewMessage, Event_PlayerStateLoadComplete)
DESCRIBE_RECORD(InboxManager::InboxItem, TitleId, DescriptionId, DescriptionString, ProductId, RewardInteger,
                MessageID, MenuPage, MessageType, NewRank)

namespace {

// Local items have ids of 0 or less. The positive ones belong to the server's messages.
InboxManager::InboxItem AddLocalInboxItem(InboxManager::InboxItem item, PlayerStateWriter& writer) {
    // The negated counter becomes the id, so it has to be read before it is incremented. With a
    // counter of 5 the item gets -5 and the next one -6. ClaimLocalItem() finds an item by this
    // id, so two items must not share one.
    item.MessageID = -writer.PlayerState.Instance().NextInboxId;
    writer.PlayerState.AddToInbox(item);
    writer.PlayerState.IncrementNextInboxId();
    return item;
}

// Returns the first item that was added.
InboxManager::InboxItem AddInboxPrize(InboxManager::InboxItem item, int32_t quantity,
                                      PlayerStateWriter& writer) {
    // A product that the catalogue does not know takes this branch too. It is stored as one item
    // with the full quantity, and CanGrant() holds it back until the catalogue has the product.
    const VendorProduct* product = Vendor::GetProduct(item.ProductId);
    if (!product || product->Category() != VendorProduct::ProductCategory::PrizeBox) {
        item.RewardInteger = quantity;
        return AddLocalInboxItem(std::move(item), writer);
    }
    // Each box gets an item of its own, so that the player claims them one by one. A quantity of 3
    // at a counter of 5 adds the ids -5, -6 and -7 and returns the item with -5. A quantity of 0
    // or less adds no item and returns an empty one.
    item.RewardInteger = 1;
    InboxManager::InboxItem first;
    for (int32_t box = 0; box < quantity; ++box) {
        InboxManager::InboxItem added = AddLocalInboxItem(item, writer);
        if (box == 0) first = std::move(added);
    }
    // One event covers the whole quantity, and it is sent when the boxes enter the inbox, not when
    // they are claimed.
    Telemetry::A2_BenefitGranted(*product, quantity, nullptr, ProvideContentSource::Reward, "Inbox");
    return first;
}

// The span refers to the profile's own list, so it must be fetched again after an item was added
// or removed. Without a loaded profile it is empty.
std::span<const InboxManager::InboxItem> LocalInboxItems() {
    const PlayerState* profile = PlayerState::Instance();
    if (!profile) return {};
    return profile->LocalInboxItems;
}

// Returns -1 if there is no such item.
template <class T>
int32_t FindLocalInboxItem(T InboxManager::InboxItem::*field, T value) {
    // The member pointer lets one search serve both message ids and menu pages. The first match
    // wins. Since local items come first in the inbox, the result is also a valid index for
    // GetItem().
    const auto items = LocalInboxItems();
    const auto found = std::ranges::find(items, value, field);
    return found == items.end() ? -1 : static_cast<int32_t>(found - items.begin());
}

// The catalogue is empty until legal access is granted, and a newer version of it can have more products. A
// prize that it lacks would be lost, so it waits.
bool CanGrant(const InboxManager::InboxItem& item) {
    return item.ProductId.empty() || Vendor::GetProduct(item.ProductId);
}

// Call this only after CanGrant() has agreed. The prize goes through the caller's writer and so
// belongs to the same transaction as the removal of the item.
void Grant(const InboxManager::InboxItem& item, PlayerStateWriter& writer) {
    if (!item.ProductId.empty()) PrizeManager::AwardPrize(item.ProductId, item.RewardInteger, false, writer);
}

// Replaces the name of a text by that text. Numbers and anything else stay as they are.
std::string ResolveTextPart(std::string part) {
    // Numbers leave before the enum is tried, so that an argument such as "12" is not logged as an
    // unknown name.
    if (ParseNumber<int32_t>(part)) return part;
    if (const auto identifier = ParseEnum<LanguageStringIdentifier>(part))
        return PQLanguage::GetText(*identifier);
    PQOutput::LogError(Format("Could not parse {0} as Enum: LanguageStringIdentifier", part));
    return part;
}

// Returns the first runs of digits in the text as numbers. Missing ones are 0.
template <std::size_t count>
std::array<int64_t, count> ReadNumbers(std::string_view text) {
    // The text "NAME,3,1500,12" gives 3, 1500 and 12. Every run of digits counts, so a name in
    // front of the numbers must not contain digits itself. Signs are skipped, which means that no
    // result comes from a negative number.
    constexpr std::string_view digits = "0123456789";
    std::array<int64_t, count> numbers{};
    for (int64_t& number : numbers) {
        // Both searches return npos when they find nothing. The limit to the size turns that into
        // the end of the text, because remove_prefix() must not go beyond it. The rest is then
        // empty and the remaining numbers become 0.
        text.remove_prefix(std::min(text.find_first_of(digits), text.size()));
        const std::size_t length = std::min(text.find_first_not_of(digits), text.size());
        number = ParseNumber<int64_t>(text.substr(0, length)).value_or(0);
        text.remove_prefix(length);
    }
    return numbers;
}

// The letter with an event's prize bears the event's title. As on the event's pages, that is the name of a
// text or the text itself.
std::string ReadCaption(const ServerDispatchMessages::MessageEntry& message) {
    const std::string& caption = message.Caption();
    // Only the part before the first comma can be the name, as arguments may follow it. Without a
    // comma, substr() takes the whole caption.
    const bool isName = ParseEnum<LanguageStringIdentifier>(caption.substr(0, caption.find(','))).has_value();
    // A literal event title must bypass the parser, which would split it at its commas: of "Race,
    // Part 2" only "Race" would remain as the format, with the rest as its argument.
    return message.EventId() > 0 && !isName ? caption
                                            : InboxManager::ParseRemoteString(caption, message.Flags());
}

constexpr int64_t maxPositionIds = 16; // the finishing positions that have a text

// The body names a format, and contains the player's position and score in a live event and the new rank.
void DescribeEventRank(const std::string& body, InboxManager::InboxItem& item) {
    // The body "NAME,3,1500,12" means position 3, score 1500 and rank 12. The same body also
    // supplies the name of the format, which is the part before the first comma.
    const auto [position, score, rankNumber] = ReadNumbers<3>(body);
    // Only the upper end needs a limit, because ReadNumbers() gives no negative values. A rank of
    // 5000000000 becomes 2147483647 instead of wrapping around in the cast.
    const auto rank =
        static_cast<int32_t>(std::min<int64_t>(rankNumber, std::numeric_limits<int32_t>::max()));
    // Position 3 is shown by the text EVENT_RANK_POSITION_3. Position 0, which also stands for a
    // missing number, and positions above 16 are written as numbers.
    const std::string positionText =
        position >= 1 && position <= maxPositionIds
            ? PQLanguage::GetTextByName(Format("EVENT_RANK_POSITION_{0}", position))
            : ToText(position, ",");
    // The order of the arguments is fixed by the translated formats: {0} is the position, {1} the
    // score and {2} the name of the rank.
    item.SetupPromotionMessage(Format(PQLanguage::GetTextByName(body.substr(0, body.find(','))), positionText,
                                      score, EventsController::GetEventRankString(rank)),
                               rank);
}

} // namespace

// --- Adding items ---

void InboxManager::AddItem(LanguageStringIdentifier titleId, LanguageStringIdentifier descriptionId,
                           const std::string& productId, int32_t quantity) {
    // For callers without an open transaction. A caller that already has a writer passes it to the
    // other overload, so that the item is recorded together with its other changes.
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

// DescriptionId stays 0 here, which is what makes GetDescriptionString() return the given text
// instead of looking one up.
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
    // ProductId stays empty, so CanGrant() has nothing to wait for and a claim just removes the
    // notice.
    InboxItem item;
    item.TitleId = static_cast<int32_t>(titleId);
    item.DescriptionId = static_cast<int32_t>(descriptionId);
    item.MenuPage = static_cast<int32_t>(menuPage);
    AddLocalInboxItem(std::move(item), writer);
}

void InboxManager::AddTestRewards() {
    for (const char* box : {"CharacterUmbrikBox", "SpriteBox", "SilverBox", "GoldBox"}) {
        AddItem(LanguageStringIdentifier::INBOX_DEFAULT_TITLE,
                LanguageStringIdentifier::INBOX_DEFAULT_MESSAGE, box, 1);
    }
}

// --- Reading ---

std::string InboxManager::InboxItem::GetTitleString() const {
    // A server message has no TitleId, so its caption comes from the manager's cache. The lookup
    // happens at every call: a copy of an item that outlives a refresh shows the default text if
    // its message is gone.
    return MessageID > 0 ? LookUpRemoteItemCaption(MessageID)
                         : PQLanguage::GetText(static_cast<LanguageStringIdentifier>(TitleId));
}
std::string InboxManager::InboxItem::GetDescriptionString() const {
    if (MessageID > 0) return LookUpRemoteItemDescription(MessageID);
    return DescriptionId ? PQLanguage::GetText(static_cast<LanguageStringIdentifier>(DescriptionId))
                         : DescriptionString;
}

// Without a manager only the profile's items count. GetItem() relies on this.
int32_t InboxManager::NumItems() {
    const std::size_t remote = NotNull() ? Instance()->m_remoteInboxItemCache.size() : 0;
    return static_cast<int32_t>(LocalInboxItems().size() + remote);
}

InboxManager::InboxItem InboxManager::GetItem(int32_t index) {
    // This check also protects the use of Instance() below. An index past the local items passes
    // only if NumItems() counted messages, which needs an existing manager.
    if (index < 0 || index >= NumItems()) throw OutOfRangeError(Format("The inbox has no item {0}", index));
    const auto local = LocalInboxItems();
    const auto position = static_cast<std::size_t>(index);
    // With 2 local items, index 1 is the second of them and index 3 is the second server message.
    return position < local.size() ? local[position]
                                   : Instance()->m_remoteInboxItemCache[position - local.size()];
}

int32_t InboxManager::FindItemLinkedToMenuPage(MenuPageIdentifier page) {
    return FindLocalInboxItem(&InboxItem::MenuPage, static_cast<int32_t>(page));
}

// --- Claiming ---

bool InboxManager::ClaimPrize(InboxItem item) {
    // The parameter is a copy, so it stays valid while the lists that it came from are changed.
    const bool isRemote = item.MessageID > 0;
    const bool isClaimed =
        isRemote ? NotNull() && Instance()->ClaimRemoteItem(item.MessageID) : ClaimLocalItem(item);
    // The event follows failed claims too. Listeners learn from it which kind of item was tried,
    // and only the return value tells whether the prize was granted.
    PQEventDispatch::GenerateEvent(EventNames::OnInboxMessageClaimed, isRemote);
    return isClaimed;
}

bool InboxManager::ClaimLocalItem(const InboxItem& item) {
    // The item is searched by its id, because its index can have changed since the page was built.
    const int32_t index = FindLocalInboxItem(&InboxItem::MessageID, item.MessageID);
    if (index < 0 || !CanGrant(item)) return false;
    // A downloaded profile can use the same id for another item.
    const InboxItem& stored = LocalInboxItems()[index];
    if (stored.ProductId != item.ProductId || stored.RewardInteger != item.RewardInteger) return false;
    PrizeManager::ResetPrizeLog();
    PlayerStateWriter writer("Claim Inbox Item");
    // The item leaves first. A grant can cause further transactions, and a save made by one of them must not
    // contain both the prize and the item.
    writer.PlayerState.RemoveFromInbox(index);
    // `stored` refers to an entry of the profile's list and must not be used after the removal.
    // `item` is the copy held by ClaimPrize().
    Grant(item, writer);
    writer.Dispose();
    return true;
}

bool InboxManager::ClaimRemoteItem(int64_t messageId) {
    const auto found = std::ranges::find(m_remoteInboxItemCache, messageId, &InboxItem::MessageID);
    // A message that has to wait stays in the cache and can be claimed later.
    if (found == m_remoteInboxItemCache.end() || !CanGrant(*found)) return false;
    // The copy is needed because erase() invalidates `found`. With the entry gone before the
    // grant, a second claim of the same id finds nothing.
    const InboxItem item = *found;
    m_remoteInboxItemCache.erase(found);
    PrizeManager::ResetPrizeLog();
    PlayerStateWriter writer("Claim Remote Inbox Item");
    writer.AttachMessageClaim({.m_messageId = messageId});
    // Refresh() leaves out the ids recorded here, so the message does not come back while the
    // server still lists it. The record and the grant share one transaction, so that neither is
    // stored without the other.
    writer.PlayerState.RecordClaimedMessage(messageId);
    Grant(item, writer);
    writer.Dispose();
    return true;
}

// --- The server's messages ---

void InboxManager::OnStart() {
    // Nothing is loaded here. The server's items appear with the first of these events, each of
    // which leads to Refresh().
    MonoSingleton::OnStart();
    PQEventDispatch::RegisterInterest(EventNames::OnInboxMessagesFetched, this);
    PQEventDispatch::RegisterInterest(EventNames::OnInboxMessagesHasNewMessage, this);
    PQEventDispatch::RegisterInterest(EventNames::PlayerStateLoadComplete, this);
}
void InboxManager::OnDestroy() {
    // Done before the base class shuts down, so that no event reaches a manager that is partly
    // destroyed.
    PQEventDispatch::UnregisterAllInterests(this);
    MonoSingleton::OnDestroy();
}

void InboxManager::Refresh() {
    // The caches are emptied before the check below, so that a missing message list or profile
    // leaves no outdated items. Without the profile it is unknown which messages were claimed, and
    // none may be offered.
    m_remoteInboxItemCache.clear();
    m_remoteMessageStringCache.clear();
    m_remoteMessageCaptionStringCache.clear();
    const auto* messages = ServerDispatchMessages::Messages();
    const PlayerState* profile = PlayerState::Instance();
    if (!messages || !profile) return;
    for (const ServerDispatchMessages::MessageEntry& message : *messages) {
        const int64_t id = message.MessageID();
        if (std::ranges::count(profile->ClaimedRemoteInboxItems, id) > 0) continue;
        // An id of 0 or less would be taken for a local item, and a repeated message would be paid twice.
        if (id <= 0 || m_remoteMessageStringCache.contains(id)) continue;
        m_remoteMessageStringCache[id] = ParseRemoteString(message.Body(), message.Flags());
        m_remoteMessageCaptionStringCache[id] = ReadCaption(message);
        // The reference is valid only until the next emplace_back(), so it is not kept beyond this
        // round of the loop.
        InboxItem& item = m_remoteInboxItemCache.emplace_back();
        item.ProductId = message.GiftProductId();
        item.RewardInteger = message.GiftQuantity();
        item.MessageID = id;
        item.MessageType = message.MessageType();
        if (message.MessageType() != MessageItem::EventRank) continue;
        DescribeEventRank(message.Body(), item);
        m_remoteMessageStringCache[id] = item.DescriptionString; // names the league, which the body numbers
    }
}

void InboxManager::Event_OnInboxMessagesFetched() {
    Refresh();
    // Both are tested here because ForgetClaimedMessages() dereferences them without a check of
    // its own.
    if (ServerDispatchMessages::Messages() && PlayerState::Instance()) ForgetClaimedMessages();
}

// Keeps the profile's list as short as the server's. Only a new list is compared: an older one may lack a
// message that another device has received and claimed since.
void InboxManager::ForgetClaimedMessages() {
    using Entry = ServerDispatchMessages::MessageEntry;
    // The list is fetched anew at each use, since every removal changes its length and may move
    // its contents.
    const auto claimed = [] { return std::span(PlayerState::Instance()->ClaimedRemoteInboxItems); };
    const std::size_t count = claimed().size();
    {
        // Each removal is a transaction, and the pause keeps them from being saved one by one. The
        // block ends it before the single Save() below.
        const PQPropertyStore::Pause oneSaveForAll;
        // Runs backwards, so that a removal does not shift entries that are still to be checked.
        // With claimed ids 7, 8 and 9 and only 8 on the server, it removes index 2, keeps index 1
        // and removes index 0. The condition also ends the loop correctly for an empty list,
        // although the index is unsigned.
        for (std::size_t index = count; index-- > 0;) {
            const int64_t id = claimed()[index];
            if (std::ranges::count(*ServerDispatchMessages::Messages(), id, &Entry::MessageID) > 0) continue;
            PlayerStateWriter writer("Clean Up Claimed Inbox Items");
            writer.PlayerState.RemoveClaimedMessage(static_cast<int32_t>(index));
            writer.Dispose();
        }
    }
    if (claimed().size() < count) PQPropertyStore::Save();
}

std::string InboxManager::LookUpRemoteItemDescription(int64_t messageId) {
    return LookUpText(&InboxManager::m_remoteMessageStringCache, messageId);
}
std::string InboxManager::LookUpRemoteItemCaption(int64_t messageId) {
    return LookUpText(&InboxManager::m_remoteMessageCaptionStringCache, messageId);
}
// The member pointer selects descriptions or captions. The text is returned by value because
// Refresh() empties the caches.
std::string InboxManager::LookUpText(TextCache InboxManager::*cache, int64_t messageId) {
    if (NotNull()) {
        const TextCache& texts = Instance()->*cache;
        if (const auto found = texts.find(messageId); found != texts.end()) return found->second;
    }
    return PQLanguage::GetText(LanguageStringIdentifier::INBOX_DEFAULT_MESSAGE);
}

std::string InboxManager::ParseRemoteString(const std::string& message, int32_t flags) {
    // A localised message is already the final text, so its commas are not separators.
    if (flags & MessageItem::IsLocalised) return message;
    // In "NAME,OTHER,7" the text called NAME is the format, {0} receives the text called OTHER and
    // {1} receives "7".
    std::vector<std::string> parts;
    for (const auto part : std::views::split(message, ','))
        parts.push_back(ResolveTextPart({part.begin(), part.end()}));
    // Splitting an empty message gives no parts at all, and begin() + 1 below would then lie past
    // the end.
    if (parts.empty()) return {};
    const std::vector<FormatArgument> arguments(parts.begin() + 1, parts.end());
    std::string text;
    AppendFormat(text, parts.front(), arguments);
    return text;
}

} // namespace Zephrun
