#include "server/friends/FriendRequestManager.h"

DESCRIBE_ENUM(Zephrun::FriendRequestManager::RequestStatus, Pending, Sent, Accepted, Error_Limit,
              Error_NotFound, Deleted)

namespace Zephrun {

DESCRIBE_RECORD(FriendRequestManager::PendingFriendRequest, RequestId, FriendCode, RequestCurrentStatus)

} // namespace Zephrun
