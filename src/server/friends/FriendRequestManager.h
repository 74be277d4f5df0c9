#pragma once

#include "core/systems/MonoSingleton.h"

namespace Zephrun {

class EventLeaderboardScore;
class PlayerState;
struct CustomFriendResponse;

// Keeps the friend codes that the player has entered until the server has answered. They are part of the
// profile. ServerDispatch sends them, one at a time.
class FriendRequestManager : public MonoSingleton<FriendRequestManager> {
    REFLECTED
public:
    enum class RequestStatus : int32_t { Pending, Sent, Accepted, Error_Limit, Error_NotFound, Deleted };

    struct PendingFriendRequest {
        REFLECTED_RECORD
        int64_t RequestId = 0;
        std::string FriendCode;
        RequestStatus RequestCurrentStatus = RequestStatus::Pending;
    };

    // Adds the code, or sends it again if it is known.
    void AddRequest(const std::string& friendCode);
    // Returns false if there is no request with this code. An accepted or deleted request is removed.
    bool ChangeRequestStatus(const std::string& friendCode, RequestStatus newStatus);

    int32_t NumPendingRequests() const { return m_numPendingRequests; }
    // Returns an empty string if no request is pending.
    std::string GetFirstPendingRequestCode() const;
    // One row for each open request. The list is reused by the next call.
    const std::vector<EventLeaderboardScore>& GetRequestsScoresForLeaderboard();

protected:
    void OnCreate() override;

private:
    void UpdateNumberPendingRequests();
    void Event_AddCustomFriendResponse(const CustomFriendResponse* response, const std::string& friendCode);
    void Event_PlayerStateLoadComplete(const PlayerState& state);

    int32_t m_numPendingRequests = 0;
    std::vector<EventLeaderboardScore> m_requestsScoresList;
    int64_t idCounter = -10000; // counts down
};

} // namespace Zephrun
