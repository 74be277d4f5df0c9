#pragma once

#include "platform/reflection/Describe.h"
#include "shell/text/LanguageStringIdentifierFwd.h"

namespace Zephrun {

// Holds prizes and messages until the player claims them.
// PENDING: InboxManager. Placeholder: prizes can be added and wait in the profile, but nothing lists or
// claims them, and there are no messages from the server.
class InboxManager {
public:
    struct InboxItem {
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

    // Adds a prize in its own transaction. Prize boxes become one item each.
    static void AddItem(LanguageStringIdentifier titleId, LanguageStringIdentifier descriptionId,
                        const std::string& productId, int32_t quantity);
};

} // namespace Zephrun
