#pragma once

#include "platform/reflection/Describe.h"

namespace Zephrun {

// Will send and answer the requests by which players become friends. So far there is only the form in which
// the profile keeps them.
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
