#pragma once

#include "core/systems/MonoSingleton.h"
#include "shell/text/LanguageStringIdentifierFwd.h"

#include <unordered_map>

namespace Zephrun {

class PlayerState;
class PlayerStateWriter;
enum class MenuPageIdentifier : int32_t;

// Holds prizes and notices until the player claims them. Local items are stored in the profile. They are
// followed by the messages of the game server, of which the profile only knows which are claimed.
class InboxManager : public MonoSingleton<InboxManager> {
    REFLECTED
public:
    struct InboxItem {
        std::string GetTitleString() const;
        std::string GetDescriptionString() const;
        void SetupPromotionMessage(std::string description, int32_t newRank) {
            DescriptionString = std::move(description);
            NewRank = newRank;
        }

        REFLECTED_RECORD
        int32_t TitleId = 0;       // a LanguageStringIdentifier; 0 for a server message
        int32_t DescriptionId = 0; // the same; 0 if the description is a text
        std::string DescriptionString;
        std::string ProductId; // empty if the item grants nothing
        int32_t RewardInteger = 0;
        int64_t MessageID = 0;   // above 0 for a server message
        int32_t MenuPage = 0;    // the MenuPageIdentifier that the item links to, or 0
        int32_t MessageType = 0; // one of MessageItem::Types; 0 for a local item
        int32_t NewRank = 0;     // in a message about the player's rank
    };

    // --- Adding items, each in a transaction of its own or through the caller's open one ---

    // Adds a prize. Prize boxes become one item each.
    static void AddItem(LanguageStringIdentifier titleId, LanguageStringIdentifier descriptionId,
                        const std::string& productId, int32_t quantity);
    static void AddItem(LanguageStringIdentifier titleId, LanguageStringIdentifier descriptionId,
                        const std::string& productId, int32_t quantity, PlayerStateWriter& writer);
    // Returns the first item that was added.
    static InboxItem AddItem(LanguageStringIdentifier titleId, const std::string& descriptionString,
                             const std::string& productId, int32_t quantity, PlayerStateWriter& writer);
    // Adds a notice that links to a page and grants nothing.
    static void AddItem(LanguageStringIdentifier titleId, LanguageStringIdentifier descriptionId,
                        MenuPageIdentifier menuPage);
    static void AddItem(LanguageStringIdentifier titleId, LanguageStringIdentifier descriptionId,
                        MenuPageIdentifier menuPage, PlayerStateWriter& writer);

    // --- Reading and claiming ---

    static int32_t NumItems();
    // Throws OutOfRangeError unless `index` is below NumItems().
    static InboxItem GetItem(int32_t index);
    // Returns the index of the first local item that links to the page, or -1.
    static int32_t FindItemLinkedToMenuPage(MenuPageIdentifier page);
    // Grants the item's product, if it has one, and removes the item with the same message id. Returns false
    // if that item is no longer there, or if it has to wait because the catalogue is not loaded yet.
    static bool ClaimPrize(InboxItem item);

    // --- The server's messages ---

    // Rebuilds the items from the messages of the last fetch.
    void Refresh();
    // Asks the page to refresh its list.
    bool IsUpdated = false;
    // These return a default text if there is no such message.
    static std::string LookUpRemoteItemDescription(int64_t messageId);
    static std::string LookUpRemoteItemCaption(int64_t messageId);
    // Returns the text that a caption or a body stands for; see MessageItem.
    static std::string ParseRemoteString(const std::string& message, int32_t flags);

    // Adds one of each kind of prize box, for testing.
    static void AddTestRewards();

protected:
    void OnStart() override;
    void OnDestroy() override;

private:
    using TextCache = std::unordered_map<int64_t, std::string>; // by message id

    void Event_OnInboxMessagesFetched();
    void Event_OnInboxMessagesHasNewMessage() { Refresh(); }
    void Event_PlayerStateLoadComplete(const PlayerState&) { Refresh(); } // it knows other claims
    static void ForgetClaimedMessages();
    static std::string LookUpText(TextCache InboxManager::*cache, int64_t messageId);
    static bool ClaimLocalItem(const InboxItem& item);
    bool ClaimRemoteItem(int64_t messageId);

    std::vector<InboxItem> m_remoteInboxItemCache; // the unclaimed messages, in the server's order
    TextCache m_remoteMessageStringCache;          // their descriptions
    TextCache m_remoteMessageCaptionStringCache;
};

} // namespace Zephrun
