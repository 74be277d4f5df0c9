#pragma once

#include "server/http/PQNetHTTPRequest.h"

namespace Zephrun {

// The addresses of the game server.
class ServerURLs {
public:
    // The start of every operation's address. The host is the setting "gameServer.host".
    static std::string MainServer();
    // Sent by the server at every login.
    static std::string& ABTestServer();
    static std::string& BundleAddress();
};

// What all calls to the game server share: the session's token, the requests, and a log for developers.
class WQNet {
public:
    static constexpr int32_t Version = 23; // of the protocol

    // The server's own statuses.
    struct Status {
        enum : int32_t {
            first = 0,
            OK = 0,
            BadHandshake = 1,
            NotEnoughCurrency = 2,
            UnsupportedVersion = 3,
            PlayerStateConflict = 4,
            NotFound = 5,
            ClaimedByMe = 6,
            ClaimedByOther = 7,
            ServerBusy = 9
        };
    };

    // None before the first login. It must never be saved, logged or shown.
    static const std::optional<std::string>& AuthenticationToken();
    static void SetAuthenticationToken(std::optional<std::string> token);
    static bool IsLoggedIn() { return AuthenticationToken().has_value(); }
    static int64_t LocalPlayerId(); // -1 before the first login
    static void SetLocalPlayerId(int64_t playerId);
    static bool UseClientCompression();
    static void SetUseClientCompression(bool useCompression);
    static std::string BaseURL() { return ServerURLs::MainServer(); }

    // Returns nullopt if the body cannot be encoded. Both throw an InvalidArgumentError for an invalid
    // address.
    static std::optional<PQNetHTTPRequest> CreatePostRequest(const std::string& url, const std::string& json);
    static PQNetHTTPRequest CreateGetRequest(const std::string& url);

    // --- The log. The distribution build writes none. Tokens, receipts and signatures are left out. ---

    static void InitLogJSON();
    static void LogJSON(std::string_view operation, std::string_view json);
    // Keeps the last request with this name in a file of its own.
    static void RecordJSON(std::string_view requestName, std::string_view json);
    static std::string GetLogFileAsWholeString();
    // What LogJSON() writes.
    static std::string LogEntry(std::string_view operation, std::string_view json);
};

} // namespace Zephrun
