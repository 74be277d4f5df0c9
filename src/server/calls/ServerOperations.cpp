/*
 * Defines the server operations as thin descriptions of a ServerCall. A send method turns its
 * request into an object map, names the path and the options, and leaves the exchange to
 * ServerCall::Run. On the way back, Reading converts the decoded body to the operation's record
 * and passes it to the caller's callback; VKNetPostPlayerState does this itself because it also
 * delivers records for nonzero statuses. Some operations also renew the session's token, which
 * later requests then send.
 */
#include "server/calls/ServerOperations.h"

#include "platform/text/PercentEncoding.h"
#include "publisher/plugin/Utils.h"
#include "server/calls/ServerCall.h"
#include "server/calls/WQNet.h"

namespace Zephrun {
namespace {

// Says whether a successful response renews the session's token. Keep is the default, so an
// operation whose response should renew it must ask for Replace.
enum class Token { Keep, Replace };

// Returns a callback that reads the response's record, stores its new token, and calls the operation's
// callback.
template <class Response>
ServerCall::Callback Reading(ServerCallback<Response> callback, Token token = Token::Keep) {
    return [=, callback = std::move(callback)](int32_t status, const PQNetObjectMap* answer) {
        // Run reports status 0 only together with a decoded body, so the dereference below needs
        // no null check. With another status the body is dropped, even if the server sent one.
        if (status != 0) return callback(status, nullptr);
        const std::optional<Response> response = Response::fromObject(*answer);
        if (!response) return callback(PQNetInterfaceStatus::DeserialiseError, nullptr);
        // Decided at compile time, so that records without this field compile too. For such a
        // record Replace has no effect.
        if constexpr (requires { response->m_authenticationToken; }) {
            // Stored before the callback runs, so a call that the callback starts already sends
            // the new token. A failed call never gets here and leaves the old token in place.
            if (token == Token::Replace) WQNet::SetAuthenticationToken(response->m_authenticationToken);
        }
        // The record lives in this lambda, so the pointer is valid only during the callback.
        callback(0, &*response);
    };
}

} // namespace

Routine WQNetKeepAlive::send(const KeepAliveRequest& request, KeepAliveCallback callback) {
    // The values follow the order of ServerCall's fields: operation, path, request, NeedsToken,
    // RecordedAs. The last one makes Run also write the request to a file of that name.
    return ServerCall::Run({"WQNetKeepAlive", "KeepAlive.pq", request.toObject(), true, "KeepAlive"},
                           Reading(std::move(callback), Token::Replace));
}

Routine VKNetGetPlayerState::send(GetPlayerStateCallback callback) {
    // The empty third value makes this a GET, and false lets it run before a login. The token
    // header is then sent with an empty value.
    return ServerCall::Run({"VKNetGetPlayerState", "GetPlayerState.pq", {}, false},
                           Reading(std::move(callback)));
}

Routine VKNetPostPlayerState::send(const PostPlayerStateRequest& request, PostPlayerStateCallback callback) {
    return ServerCall::Run(
        {"VKNetPostPlayerState", "PostPlayerState.pq", request.toObject(), false, "PostPlayerState"},
        [callback = std::move(callback)](int32_t status, const PQNetObjectMap* answer) {
            // Without a body there is nothing to read, and the status already tells which step
            // failed.
            if (!answer) return callback(status, nullptr);
            const auto response = PostPlayerStateResponse::fromObject(*answer);
            // Keeps the server's status beside the record: a conflict, status 4, arrives as 4 with
            // its record, where Reading would pass null. If the record cannot be read,
            // DeserialiseError replaces even that 4.
            callback(response ? status : PQNetInterfaceStatus::DeserialiseError,
                     response ? &*response : nullptr);
        });
}

Routine WQNetUpdateFriends::send(const UpdateFriendsRequest& request, UpdateFriendsCallback callback) {
    return ServerCall::Run(
        {"WQNetUpdateFriends", "UpdateFriends.pq", request.toObject(), true, "UpdateFriends"},
        Reading(std::move(callback)));
}

Routine WQNetPostCustomFriend::send(const CustomFriendRequest& request, PostCustomFriendCallback callback) {
    return ServerCall::Run(
        {"WQNetPostCustomFriend", "PostCustomFriend.pq", request.toObject(), true, "PostCustomFriend"},
        Reading(std::move(callback)));
}

Routine WQNetCheckName::send(const CheckNameRequest& request, CheckNameCallback callback) {
    return ServerCall::Run({"WQNetCheckName", "CheckName.pq", request.toObject(), true, "CheckName"},
                           Reading(std::move(callback)));
}

Routine WQNetGetFriendLeaderboard::send(GetFriendLeaderboardCallback callback) {
    // Leaving out the request makes this a GET, and NeedsToken keeps its default of true, so
    // without a login the callback gets NotAuthorised and nothing is sent.
    return ServerCall::Run({"WQNetGetFriendLeaderboard", "GetFriendLeaderboard.pq"},
                           Reading(std::move(callback)));
}

Routine WQNetGetLiveStrings::send(GetLiveStringsCallback callback) {
    return ServerCall::Run(
        {"WQNetGetLiveStrings", "GetLiveStrings.pq?locale=" + PercentEncode(Utils::GetDeviceLocale())},
        Reading(std::move(callback)));
}

Routine WQNetGetMessages::send(GetMessagesCallback callback) {
    return ServerCall::Run({"WQNetGetMessages", "GetMessages.pq"}, Reading(std::move(callback)));
}

Routine WQNetPostMessage::send(const PostMessageRequest& request, PostMessageCallback callback) {
    // Without a RecordedAs name the request goes to the log but gets no file of its own.
    return ServerCall::Run({"WQNetPostMessage", "PostMessage.pq", request.toObject()},
                           Reading(std::move(callback), Token::Replace));
}

Routine WQNetPostNotification::send(const PostNotificationRequest& request,
                                    PostNotificationCallback callback) {
    return ServerCall::Run({"WQNetPostNotification", "PostNotification.pq", request.toObject()},
                           Reading(std::move(callback), Token::Replace));
}

Routine WQNetPostPNSToken::send(const PostPnsTokenRequest& request, PostPNSTokenCallback callback) {
    return ServerCall::Run({"WQNetPostPNSToken", "PostPNSToken.pq", request.toObject()},
                           Reading(std::move(callback), Token::Replace));
}

Routine WQNetGetEvents::send(WQNetGetEventsCallback callback) {
    return ServerCall::Run({"WQNetGetEvents", "GetEvents.pq"}, Reading(std::move(callback)));
}

Routine WQNetEventEnter::send(const EventEnterRequest& request, EventEnterCallback callback) {
    return ServerCall::Run({"WQNetEventEnter", "EventEnter.pq", request.toObject(), true, "EventEnter"},
                           Reading(std::move(callback)));
}

Routine WQNetEventData::send(const EventDataRequest& request, EventDataCallback callback) {
    return ServerCall::Run({"WQNetEventData", "EventData.pq", request.toObject(), true, "EventData"},
                           Reading(std::move(callback)));
}

Routine WQNetPostDOBCurrency::send(const PostDOBCurrencyRequest& request, PostDOBCurrencyCallback callback) {
    return ServerCall::Run({"WQNetPostDOBCurrency", "PostDOBCurrency.pq", request.toObject()},
                           Reading(std::move(callback), Token::Replace));
}

Routine WQNetPostException::send(const PostExceptionRequest& request, PostExceptionCallback callback) {
    return ServerCall::Run({"WQNetPostException", "PostException.pq", request.toObject()},
                           Reading(std::move(callback), Token::Replace));
}

Routine WQNetPostInvite::send(const PostTrackInviteRequest& request, PostInviteCallback callback) {
    return ServerCall::Run({"WQNetPostInvite", "PostInvite.pq", request.toObject()},
                           Reading(std::move(callback), Token::Replace));
}

Routine WQNetRedeemPromoCode::send(std::string_view promoCode, RedeemPromoCodeCallback callback) {
    // The code travels in the address of a GET, so it must be encoded: an "&" in it becomes "%26"
    // instead of starting another parameter. Encoding happens before Run is called, so the
    // caller's view need not outlive send.
    return ServerCall::Run(
        {"WQNetRedeemPromoCode", "RedeemPromoCode.pq?guid=1&code=" + PercentEncode(promoCode)},
        Reading(std::move(callback), Token::Replace));
}

} // namespace Zephrun
