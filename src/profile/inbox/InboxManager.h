#pragma once

#include "core/systems/MonoSingleton.h"
#include "shell/text/LanguageStringIdentifierFwd.h"

namespace Zephrun {

class PlayerStateWriter;
enum class MenuPageIdentifier : int32_t;

// Holds prizes and notices until the player claims them. They are stored in the profile.
// PENDING: InboxManager. The messages from the server are missing.
class InboxManager : public MonoSingleton<InboxManager> {
    REFLECTED
public:
    struct InboxItem {
        std::string GetTitleString() const;
        std::string GetDescriptionString() const;

        REFLECTED_RECORD
        int32_t TitleId = 0;
        int32_t DescriptionId = 0;
        std::string DescriptionString;
        std::string ProductId;
        int32_t RewardInteger = 0;
        int64_t MessageID = 0;
        int32_t MenuPage = 0;
        int32_t MessageType = 0;
        int32_t NewRank = 0;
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
    // Returns the index of the first item that links to the page, or -1.
    static int32_t FindItemLinkedToMenuPage(MenuPageIdentifier page);
    // Grants the item's product, if it has one, and removes the stored item with the same message id. Does
    // nothing but raise "OnInboxMessageClaimed" if that item is no longer there.
    static void ClaimPrize(const InboxItem& item);
};

} // namespace Zephrun
