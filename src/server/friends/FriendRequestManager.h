#pragma once

#include "platform/reflection/Describe.h"

namespace Zephrun {

// Sends and tracks the requests by which players become friends.
// PENDING: FriendRequestManager. Placeholder: only the record that the profile stores is declared.
class FriendRequestManager {
public:
    enum class RequestStatus : int32_t { Pending, Sent, Accepted, Error_Limit, Error_NotFound, Deleted };

    struct PendingFriendRequest {
        REFLECTED_RECORD
        int64_t RequestId = 0;
        std::string FriendCode;
        RequestStatus RequestCurrentStatus = RequestStatus::Pending;
    };
};

} // namespace Zephrun
