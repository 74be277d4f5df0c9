/*
 * Holds the session state that server calls share and builds their requests from it. The token set
 * after one call is read again when the next request is created, and the addresses come partly
 * from a setting and partly from this state.
 */
#include "server/calls/WQNet.h"

#include "platform/files/SettingsFile.h"
#include "platform/net/HttpRequest.h"
#include "platform/text/Format.h"
#include "server/codec/PQNetCrypto.h"

namespace Zephrun {
namespace {

struct Session {
    std::optional<std::string> AuthenticationToken;
    int64_t LocalPlayerId = -1;
    bool UseClientCompression = true;
    std::string ABTestServer = "https://server.invalid/wq4/abtests/";
    std::string BundleAddress = "https://server.invalid/wq4/";
};

Session& State() { return Engine::State<Session>(); }

} // namespace

std::string ServerURLs::MainServer() {
    const std::string host = SettingsFile::Get("gameServer.host");
    if (host == HttpRequest::NoAddress) return host; // every request then fails immediately
    // With version 23 the path ends in "ZephrunKavum23/". The closing slash is needed because
    // ServerCall appends the operation's path directly.
    return Format("https://{0}/ZephrunKavum{1}/", host, WQNet::Version);
}
// Returns a reference into the session, so callers change the address by assigning to it.
std::string& ServerURLs::ABTestServer() { return State().ABTestServer; }
std::string& ServerURLs::BundleAddress() { return State().BundleAddress; }

const std::optional<std::string>& WQNet::AuthenticationToken() { return State().AuthenticationToken; }
void WQNet::SetAuthenticationToken(std::optional<std::string> token) {
    // Passing nullopt makes IsLoggedIn() false, and ServerCall then refuses calls that need a
    // token.
    State().AuthenticationToken = std::move(token);
}
int64_t WQNet::LocalPlayerId() { return State().LocalPlayerId; }
void WQNet::SetLocalPlayerId(int64_t playerId) { State().LocalPlayerId = playerId; }
bool WQNet::UseClientCompression() { return State().UseClientCompression; }
void WQNet::SetUseClientCompression(bool useCompression) { State().UseClientCompression = useCompression; }

std::optional<PQNetHTTPRequest> WQNet::CreatePostRequest(const std::string& url, const std::string& json) {
    bool isCompressed = false;
    std::optional<std::string> body = PQNetCrypto::Encode(json, isCompressed);
    // ServerCall::Run reports this as SerialiseError.
    if (!body) return {};
    // The token is read now, so a later change does not reach a request that already exists.
    PQNetHTTPRequest::Headers headers{{"PQ-Auth", AuthenticationToken().value_or("")}};
    // The JSON is ASCII, so its size is also its number of characters.
    if (isCompressed) headers.emplace_back("PQ-Ctrl", std::to_string(json.size()));
    return PQNetHTTPRequest::CreatePostRequest(url, *std::move(body), headers);
}

PQNetHTTPRequest WQNet::CreateGetRequest(const std::string& url) {
    return PQNetHTTPRequest::CreateGetRequest(url, {{"PQ-Auth", AuthenticationToken().value_or("")}});
}

} // namespace Zephrun
