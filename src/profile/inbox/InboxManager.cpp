#include "profile/inbox/InboxManager.h"

namespace Zephrun {

DESCRIBE_RECORD(InboxManager::InboxItem, TitleId, DescriptionId, DescriptionString, ProductId, RewardInteger,
                MessageID, MenuPage, MessageType, NewRank)

} // namespace Zephrun
