#pragma once

#include "server/http/PQNetHTTPRequest.h"
#include "server/http/PQNetHTTPStatus.h"
#include "server/records/EventRecords.h"
#include "server/records/FriendRecords.h"
#include "server/records/InboxRecords.h"
#include "server/records/LoginRecords.h"
#include "server/records/ReportRecords.h"
#include "server/records/SessionRecords.h"

// The operations of the game server, one class each. `send` returns a routine for the caller to start:
//
//     StartRoutine(WQNetCheckName::send(request, [self](int32_t status, const CheckNameResponse* response) {
//         if (self) self->OnNameChecked(status, response);
//     }));
//
// The callback is called once, possibly before StartRoutine returns. `status` is one of the ranges of
// PQNetStatusRange. The response is null unless the status is 0.
namespace Zephrun {

template <class Response>
using ServerCallback = std::function<void(int32_t status, const Response* response)>;

// Sets the session's token and the local player's id.
struct WQNetLogin {
    using LoginCallback = ServerCallback<LoginResponse>;
    // Answers the server's challenge in `request.m_hshake`.
    static Routine send(LoginRequest request, LoginCallback callback);
};

struct WQNetKeepAlive {
    using KeepAliveCallback = ServerCallback<KeepAliveResponse>;
    static Routine send(const KeepAliveRequest& request, KeepAliveCallback callback);
};

struct VKNetGetPlayerState {
    using GetPlayerStateCallback = ServerCallback<GetPlayerStateResponse>;
    static Routine send(GetPlayerStateCallback callback);
};

struct VKNetPostPlayerState {
    // The response is also set for WQNet::Status::PlayerStateConflict and the server's other statuses.
    using PostPlayerStateCallback = ServerCallback<PostPlayerStateResponse>;
    static Routine send(const PostPlayerStateRequest& request, PostPlayerStateCallback callback);
};

struct WQNetUpdateFriends {
    using UpdateFriendsCallback = ServerCallback<UpdateFriendsResponse>;
    static Routine send(const UpdateFriendsRequest& request, UpdateFriendsCallback callback);
};

struct WQNetPostCustomFriend {
    using PostCustomFriendCallback = ServerCallback<CustomFriendResponse>;
    static Routine send(const CustomFriendRequest& request, PostCustomFriendCallback callback);
};

struct WQNetCheckName {
    using CheckNameCallback = ServerCallback<CheckNameResponse>;
    static Routine send(const CheckNameRequest& request, CheckNameCallback callback);
};

struct WQNetGetFriendLeaderboard {
    using GetFriendLeaderboardCallback = ServerCallback<GetFriendLeaderboardResponse>;
    static Routine send(GetFriendLeaderboardCallback callback);
};

struct WQNetGetLiveStrings {
    using GetLiveStringsCallback = ServerCallback<GetLiveStringsResponse>;
    static Routine send(GetLiveStringsCallback callback);
};

struct WQNetGetMessages {
    using GetMessagesCallback = ServerCallback<GetMessagesResponse>;
    static Routine send(GetMessagesCallback callback);
};

struct WQNetPostMessage {
    using PostMessageCallback = ServerCallback<PostMessageResponse>;
    static Routine send(const PostMessageRequest& request, PostMessageCallback callback);
};

struct WQNetPostNotification {
    using PostNotificationCallback = ServerCallback<PostNotificationResponse>;
    static Routine send(const PostNotificationRequest& request, PostNotificationCallback callback);
};

struct WQNetPostPNSToken {
    using PostPNSTokenCallback = ServerCallback<PostPnsTokenResponse>;
    static Routine send(const PostPnsTokenRequest& request, PostPNSTokenCallback callback);
};

struct WQNetGetEvents {
    using WQNetGetEventsCallback = ServerCallback<EventsFetchResponse>;
    static Routine send(WQNetGetEventsCallback callback);
};

struct WQNetEventEnter {
    using EventEnterCallback = ServerCallback<EventEnterResponse>;
    static Routine send(const EventEnterRequest& request, EventEnterCallback callback);
};

struct WQNetEventData {
    using EventDataCallback = ServerCallback<EventDataResponse>;
    static Routine send(const EventDataRequest& request, EventDataCallback callback);
};

// The game does not use the operations below yet.

struct WQNetPostDOBCurrency {
    using PostDOBCurrencyCallback = ServerCallback<PostDOBCurrencyResponse>;
    static Routine send(const PostDOBCurrencyRequest& request, PostDOBCurrencyCallback callback);
};

struct WQNetPostException {
    using PostExceptionCallback = ServerCallback<PostTrackResponse>;
    static Routine send(const PostExceptionRequest& request, PostExceptionCallback callback);
};

struct WQNetPostInvite {
    using PostInviteCallback = ServerCallback<PostTrackResponse>;
    static Routine send(const PostTrackInviteRequest& request, PostInviteCallback callback);
};

struct WQNetRedeemPromoCode {
    using RedeemPromoCodeCallback = ServerCallback<RedeemPromocodeResponse>;
    static Routine send(std::string_view promoCode, RedeemPromoCodeCallback callback);
};

} // namespace Zephrun
