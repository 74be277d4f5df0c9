#include "standins/server/StandInServer.h"

#include "platform/Errors.h"
#include "platform/compression/Gzip.h"
#include "platform/crypto/Aes128.h"
#include "platform/crypto/Base64.h"
#include "platform/crypto/Certificate.h"
#include "platform/files/Files.h"
#include "platform/files/SettingsFile.h"
#include "platform/json/RecordJson.h"
#include "platform/log/Console.h"
#include "platform/net/Authorities.h"
#include "platform/objects/ClockReading.h"
#include "platform/text/Format.h"
#include "platform/text/Unicode.h"
#include "publisher/gifts/GiftCodeRecords.h"
#include "publisher/gifts/MarovoCenterFun.h"
#include "server/calls/LoginHandshake.h"
#include "server/calls/WQNet.h"
#include "server/codec/PQNetJSONSerializer.h"
#include "standins/server/ServerAccounts.h"

#include <deque>
#include <mutex>
#include <thread>

#include <fcntl.h>
#include <httplib.h>
#include <openssl/rand.h>
#include <sys/socket.h>
#include <sys/timex.h>
#include <unistd.h>

namespace Zephrun {

using namespace platform;

namespace {

constexpr std::size_t maxBody = 8 * 1024 * 1024;
constexpr std::size_t maxSessions = 1000;
constexpr std::size_t maxChallenges = 100;
constexpr std::size_t minSizeToCompress = 1000;
constexpr int64_t tokenLifetime = 60 * 60 * 1000; // in milliseconds

std::string RandomText(int bytes) {
    std::string text(bytes, '\0');
    RAND_bytes(reinterpret_cast<unsigned char*>(text.data()), bytes);
    return ToBase64(text);
}

// Replaces a file that only its owner can read. Unlike Files::WriteWhole, this does not wait for the disk, so
// the file can be lost in a power cut.
void WritePrivate(const std::string& path, std::string_view text) {
    Files::Delete(path);
    const int file = open(path.c_str(), O_WRONLY | O_CREAT | O_EXCL | O_CLOEXEC, 0600);
    const bool isWritten = file >= 0 && write(file, text.data(), text.size()) == std::ssize(text);
    if (file >= 0) close(file);
    if (!isWritten) throw FileError("cannot write " + path);
}

// Whether the system keeps the device's clock right over the network. Setting the clock by hand ends that.
bool IsDeviceTimeConfirmed() {
    constexpr long unknownError = 16'000'000; // the highest error that the system reports, in microseconds
    timex clock{};
    return adjtimex(&clock) >= 0 && clock.maxerror < unknownError;
}

// Returns the time of the machine's boot, from which the server's time counts. A player can set the device's
// clock, so the server takes an unconfirmed time only once after each boot, and only if it is not behind.
DateTime StartClock(const std::string& path, bool isConfirmed) {
    const TimeSpan uptime = ClockReading::MachineUptime();
    const std::optional<ClockReading> saved = ClockReading::FromText(Files::ReadText(path).value_or(""));
    DateTime now = DateTime::FromClock(std::chrono::system_clock::now());
    if (saved && !isConfirmed) {
        if (saved->IsOfThisBoot(uptime)) return saved->At(uptime) - uptime;
        now = std::max(now, saved->At(uptime));
    }
    WritePrivate(path, ClockReading{now, uptime, ClockReading::CurrentBoot()}.ToText());
    return now - uptime;
}

// Removes the oldest entry if there are too many.
template <class Entry>
void AddNewest(std::deque<Entry>& entries, std::size_t limit, Entry entry) {
    if (entries.size() >= limit) entries.pop_front();
    entries.push_back(std::move(entry));
}

// The keys of this installation: that of the bodies, and that of the A/B-test file. Made at the first start.
struct Keys {
    explicit Keys(const std::string& path) {
        std::string text = Files::ReadText(path).value_or("");
        if (text.size() != 24 + 1 + Aes128::BlockSize) {
            text = RandomText(Aes128::BlockSize) + "\n" + RandomText(12);
            Files::WriteWhole(path, text, Files::Access::OwnerOnly);
        }
        Body = text.substr(0, 24);
        ABTest = text.substr(25);
    }

    std::string Body; // Base64
    std::string ABTest;
};

} // namespace

class StandInServer::Implementation {
public:
    explicit Implementation(const Options& options)
        : m_folder(options.Folder),
          m_giftCodeKey(options.GiftCodeKey),
          m_keys((Files::MakeFolder(m_folder), m_folder + "/keys")),
          m_content(ServerContent::Read(options.ContentPath, options.EventsPath)),
          m_bodyCipher(*FromBase64(m_keys.Body)),
          m_boot(StartClock(m_folder + "/clock",
                            options.IsDeviceTimeConfirmed.value_or(IsDeviceTimeConfirmed()))) {
        WriteCertificates();
        m_server.emplace(CertificatePath().c_str(), KeyPath().c_str());
        SetUpServer();
        const int port = m_server->bind_to_any_port("127.0.0.1");
        if (port <= 0) throw Error("The stand-in server finds no free port");
        FollowConnections();
        m_host = Format("127.0.0.1:{0}", port);
        const std::string initialisationVector = SettingsFile::Get("save.initialisationVector");
        if (!m_content.ABTest.empty())
            m_abTestFile = Aes128(m_keys.ABTest, initialisationVector).Encrypt(m_content.ABTest);
        m_thread = std::thread(&Implementation::Run, this);
    }

    ~Implementation() {
        Stop();
        close(m_silentConnection);
    }

    void Stop() {
        if (!m_thread.joinable()) return;
        // Stopping has no effect before the server is running.
        while (!m_hasEnded && !m_server->is_running())
            std::this_thread::sleep_for(std::chrono::milliseconds(1));
        m_server->stop();
        {
            const std::lock_guard lock(m_connectionMutex);
            m_isStopping = true;
            shutdown(m_silentConnection, SHUT_RD);
        }
        m_thread.join();
    }

    void DeleteAccount(int64_t player) {
        Stop();
        OpenAccounts();
        m_accounts->Delete(player);
    }

    const std::string& Host() const { return m_host; }
    void SetTime(DateTime utc) { m_fixedTime = utc.ToUnixMilliseconds(); }
    int NotificationCount() const { return m_notificationCount; }

    void ConnectGame() const {
        SettingsFile::Override("gameServer.host", m_host);
        SettingsFile::Override("gameServer.bodyKey", m_keys.Body);
        SettingsFile::Override("abTest.key", m_keys.ABTest);
        if (SettingsFile::Get("giftCodes.address").empty())
            SettingsFile::Override("giftCodes.address", "https://" + m_host);
        Authorities::Add(AuthorityPath());
    }

private:
    // What an operation works on. The player comes from the session's token, never from the request's body.
    struct Call {
        int64_t Player;
        const PQNetObjectMap& Body;

        template <class Record>
        Record Read() const {
            std::optional<Record> record = Record::fromObject(Body);
            if (!record) throw InvalidArgumentError("The request is incomplete");
            return *std::move(record);
        }
    };
    struct Operation {
        std::string_view Name;
        PQNetObjectMap (Implementation::*Answer)(const Call& call);
    };
    struct Challenge {
        std::string Device;
        int64_t Value;
    };
    struct Session {
        std::string Token;
        int64_t Player;
        int64_t End;
    };
    static std::span<const Operation> Operations();

    std::string AuthorityPath() const { return m_folder + "/authority.pem"; }
    std::string CertificatePath() const { return m_folder + "/certificate.pem"; }
    std::string KeyPath() const { return m_folder + "/key.pem"; }

    // Made at every start, so that the authority's key is never stored. The first picture waits for this.
    void WriteCertificates() const {
        const Certificate authority = Certificate::Make({});
        const Certificate certificate = Certificate::Make({.Host = "127.0.0.1"}, &authority);
        WritePrivate(AuthorityPath(), authority.Text);
        WritePrivate(CertificatePath(), certificate.Text);
        WritePrivate(KeyPath(), certificate.Key);
    }

    // --- The end of the server ---
    // The library waits five seconds for a connection that sends nothing, even when the game ends. So Stop()
    // ends the one that has not sent its request yet, and those that come after it.

    void OnConnection(int socket) {
        const std::lock_guard lock(m_connectionMutex);
        // A duplicate, because the library may close its own descriptor at any time.
        close(std::exchange(m_silentConnection, fcntl(socket, F_DUPFD_CLOEXEC, 0)));
        if (m_isStopping) shutdown(m_silentConnection, SHUT_RD);
    }

    void OnRequest() {
        const std::lock_guard lock(m_connectionMutex);
        close(std::exchange(m_silentConnection, -1));
    }

    void FollowConnections() {
        SSL_CTX* const context = m_server->ssl_context();
        SSL_CTX_set_app_data(context, this);
        SSL_CTX_set_info_callback(context, [](const SSL* connection, int event, int) {
            void* const server = SSL_CTX_get_app_data(SSL_get_SSL_CTX(connection));
            if (event == SSL_CB_HANDSHAKE_START)
                static_cast<Implementation*>(server)->OnConnection(SSL_get_fd(connection));
        });
    }

    void SetUpServer() {
        // One thread handles all requests, so the accounts need no lock.
        m_server->new_task_queue = [] { return new httplib::ThreadPool(1); };
        m_server->set_keep_alive_max_count(1);
        m_server->set_payload_max_length(maxBody);
        m_server->set_pre_routing_handler(
            [this](const httplib::Request& request, httplib::Response& response) {
                OnRequest();
                OpenAccounts();
                // The library does not limit a body that ends with the connection.
                if (request.method == "GET" || request.has_header("Content-Length"))
                    return httplib::Server::HandlerResponse::Unhandled;
                response.status = 411;
                return httplib::Server::HandlerResponse::Handled;
            });
        const auto handler = [this](const httplib::Request& request, httplib::Response& response) {
            AnswerOperation(request, response);
        };
        m_server->Get(R"(/ZephrunKavum23/(\w+)\.pq)", handler);
        m_server->Post(R"(/ZephrunKavum23/(\w+)\.pq)", handler);
        m_server->Get(R"(/abtests/(.+)\.json)",
                      [this](const httplib::Request& request, httplib::Response& response) {
                          if (request.matches[1] == m_content.Cohort && !m_abTestFile.empty())
                              response.set_content(m_abTestFile, "application/octet-stream");
                          else
                              response.status = 404;
                      });
        m_server->Post("/v2/gift/verify_new",
                       [this](const httplib::Request& request, httplib::Response& response) {
                           response.set_content(ToJson(RedeemGiftCode(request.body)), "application/json");
                       });
        m_server->set_exception_handler([](const httplib::Request&, httplib::Response& response,
                                           std::exception_ptr error) { response.status = StatusFor(error); });
    }

    static int StatusFor(const std::exception_ptr& error) {
        try {
            std::rethrow_exception(error);
        } catch (const InvalidArgumentError&) { // the request is wrong
            return 400;
        } catch (const std::exception& failure) {
            Console::LogError(failure.what());
            return 500;
        }
    }

    void Run() {
        try {
            m_server->listen_after_bind();
        } catch (const std::exception& error) {
            Console::LogError(error.what());
        }
        m_hasEnded = true;
    }

    // Throws if it fails, for example on a full disk. The next request tries it again.
    void OpenAccounts() {
        if (!m_accounts) m_accounts.emplace(m_folder + "/accounts.db", m_content);
    }

    int64_t Now() const {
        const int64_t fixedTime = m_fixedTime;
        return fixedTime ? fixedTime : (m_boot + ClockReading::MachineUptime()).ToUnixMilliseconds();
    }

    void AnswerOperation(const httplib::Request& request, httplib::Response& response) {
        const std::string name = request.matches[1];
        if (name == "First") {
            response.set_content(PQNetJSONSerializer::Encode(NewChallenge(request)), "application/json");
            return;
        }
        const auto operation = std::ranges::find(Operations(), name, &Operation::Name);
        if (operation == Operations().end()) {
            response.status = 404;
            return;
        }
        const int64_t player = FindPlayer(request.get_header_value("PQ-Auth"));
        if (player == 0 && name != "Login") {
            response.status = 401;
            return;
        }
        const PQNetObjectMap body = request.method == "POST" ? DecodeBody(request) : PQNetObjectMap();
        const std::string json = PQNetJSONSerializer::Encode((this->*operation->Answer)({player, body}));
        const bool isCompressed = json.size() >= minSizeToCompress;
        if (isCompressed) response.set_header("PQ-Ctrl", std::to_string(json.size()));
        response.set_content(ToBase64(m_bodyCipher.Encrypt(isCompressed ? Gzip(json) : json)), "text/plain");
    }

    PQNetObjectMap DecodeBody(const httplib::Request& request) const {
        const std::optional<std::string> encrypted = FromBase64(request.body);
        std::optional<std::string> json = encrypted ? m_bodyCipher.Decrypt(*encrypted) : std::nullopt;
        if (json && request.has_header("PQ-Ctrl")) json = Gunzip(*json, maxBody);
        std::optional<PQNetObjectMap> map = json ? PQNetJSONSerializer::Decode(*json) : std::nullopt;
        if (!map) throw InvalidArgumentError("The body cannot be decoded");
        return *std::move(map);
    }

    // --- Sessions ---

    // Returns 0 if the token is missing, unknown or has expired.
    int64_t FindPlayer(const std::string& token) {
        std::erase_if(m_sessions, [now = Now()](const Session& session) { return session.End <= now; });
        const auto found = std::ranges::find(m_sessions, token, &Session::Token);
        return found == m_sessions.end() ? 0 : found->Player;
    }

    // The player's older tokens stay valid, because other requests may be on their way with them.
    std::string NewToken(int64_t player) {
        std::string token = RandomText(24);
        AddNewest(m_sessions, maxSessions, {token, player, Now() + tokenLifetime});
        return token;
    }

    PQNetObjectMap NewChallenge(const httplib::Request& request) {
        FirstResponse response;
        response.m_version = WQNet::Version;
        RAND_bytes(reinterpret_cast<unsigned char*>(&response.m_hshake), sizeof(response.m_hshake));
        const std::string device = request.get_param_value("deviceId");
        TakeChallenge(device);
        AddNewest(m_challenges, maxChallenges, {device, response.m_hshake});
        return response.toObject();
    }

    // Each challenge is valid once.
    std::optional<int64_t> TakeChallenge(const std::string& device) {
        const auto found = std::ranges::find(m_challenges, device, &Challenge::Device);
        if (found == m_challenges.end()) return {};
        const int64_t value = found->Value;
        m_challenges.erase(found);
        return value;
    }

    PQNetObjectMap LogIn(const Call& call) {
        const auto request = call.Read<LoginRequest>();
        LoginResponse response;
        const std::optional<int64_t> challenge = TakeChallenge(request.m_deviceId);
        if (request.m_version != WQNet::Version)
            response.m_status = WQNet::Status::UnsupportedVersion;
        else if (!challenge || !LoginHandshake::IsValid(*challenge, request.m_hshake))
            response.m_status = WQNet::Status::BadHandshake;
        else if (!m_accounts->LogIn(ServerAccounts::IdOf(request.m_deviceId), response))
            response.m_status = WQNet::Status::ServerBusy; // no room for another account
        if (response.m_status != 0) return response.toObject();

        response.m_playerId = ServerAccounts::IdOf(request.m_deviceId);
        response.m_accountIsExactMatch = true;
        response.m_accountOptionsCount = 1;
        response.m_serverVersionCreated = WQNet::Version;
        response.m_cohortData = m_content.Cohort;
        response.m_eventsHash = m_accounts->Events().GetEvents(response.m_playerId, Now()).m_eventsHash;
        response.m_liveStringsHash = m_content.LiveStringsHash;
        response.m_urlAB = "https://" + m_host + "/abtests/";
        response.m_authenticationToken = NewToken(response.m_playerId);
        response.m_serverTime = Now();
        response.m_useClientCompression = true;
        return response.toObject();
    }

    PQNetObjectMap KeepAlive(const Call& call) {
        KeepAliveResponse response;
        m_accounts->KeepAlive(call.Player, response, Now());
        response.m_serverTime = Now();
        response.m_authenticationToken = NewToken(call.Player);
        response.m_eventsHash = m_accounts->Events().GetEvents(call.Player, Now()).m_eventsHash;
        return response.toObject();
    }

    // --- The profile, friends and messages ---

    PQNetObjectMap GetPlayerState(const Call& call) {
        return m_accounts->GetPlayerState(call.Player).toObject();
    }
    PQNetObjectMap PostPlayerState(const Call& call) {
        return m_accounts->PostPlayerState(call.Player, call.Read<PostPlayerStateRequest>(), Now())
            .toObject();
    }
    PQNetObjectMap UpdateFriends(const Call& call) {
        return m_accounts->UpdateFriends(call.Player, call.Read<UpdateFriendsRequest>()).toObject();
    }
    PQNetObjectMap PostCustomFriend(const Call& call) {
        return m_accounts->ChangeFriend(call.Player, call.Read<CustomFriendRequest>()).toObject();
    }
    PQNetObjectMap CheckName(const Call& call) {
        return m_accounts->ChangeName(call.Player, call.Read<CheckNameRequest>().m_name).toObject();
    }
    PQNetObjectMap GetFriendLeaderboard(const Call& call) {
        return m_accounts->GetFriendLeaderboard(call.Player).toObject();
    }
    PQNetObjectMap GetLiveStrings(const Call&) {
        GetLiveStringsResponse response;
        response.m_hash = m_content.LiveStringsHash;
        response.m_entries = m_content.LiveStrings;
        return response.toObject();
    }
    PQNetObjectMap GetMessages(const Call& call) { return m_accounts->GetMessages(call.Player).toObject(); }

    // There are no other devices to notify.
    PQNetObjectMap PostNotification(const Call& call) {
        for (const PostNotificationMessage& message : call.Read<PostNotificationRequest>().m_messages)
            m_notificationCount += static_cast<int>(message.m_recipientIds.size());
        return Acknowledge(call);
    }
    PQNetObjectMap Acknowledge(const Call& call) {
        PostMessageResponse response;
        response.m_authenticationToken = NewToken(call.Player);
        return response.toObject();
    }

    // --- Live events ---

    PQNetObjectMap GetEvents(const Call& call) {
        return m_accounts->Events().GetEvents(call.Player, Now()).toObject();
    }
    PQNetObjectMap EventEnter(const Call& call) {
        const int32_t eventId = call.Read<EventEnterRequest>().m_eventId;
        return m_accounts->Events().Enter(call.Player, eventId, Now()).toObject();
    }
    PQNetObjectMap EventData(const Call& call) {
        return m_accounts->Events().GetData(call.Player, call.Read<EventDataRequest>(), Now()).toObject();
    }

    // --- The publisher's gift codes ---

    bool IsSigned(GiftCodeActivityToJsonClass request) const {
        const std::string signature = std::exchange(request.signature, "");
        return signature ==
               MarovoCenterFun::Sign(MarovoCenterFun::SignSplicing(ToJson(request)), m_giftCodeKey);
    }

    GiftCodeActivityCallbackClass RedeemGiftCode(const std::string& body) {
        GiftCodeActivityToJsonClass request;
        if (!ReadJson(body, request) || !IsSigned(request)) return {1, "", "签名错误"};
        const auto gift = m_content.GiftCodes.find(ToUpper(request.gift_code));
        if (gift == m_content.GiftCodes.end()) return {2, "", "兑换码不存在"};
        const auto& [code, gifts] = *gift;
        if (m_accounts->HasGift(ServerAccounts::IdOf(request.cp_open_id), code))
            return {3, "", "兑换码已使用"};
        std::vector<GiftCodeActivityRewardClass> rewards;
        for (const ServerContent::Reward& reward : gifts) rewards.push_back({reward.Item, reward.Count, ""});
        return {0, ToJson(rewards), "success", code};
    }

    const std::string m_folder;
    const std::string m_giftCodeKey;
    const Keys m_keys;
    const ServerContent m_content;
    const AesEcb m_bodyCipher;
    const DateTime m_boot; // the time of the machine's boot, from which the server's time counts
    std::string m_abTestFile;
    std::string m_host;
    std::atomic<int64_t> m_fixedTime = 0;

    // Used only by the server's threads.
    std::optional<ServerAccounts> m_accounts;
    std::deque<Session> m_sessions;     // the newest is the last one
    std::deque<Challenge> m_challenges; // likewise

    std::optional<httplib::SSLServer> m_server;
    std::atomic<bool> m_hasEnded = false;
    std::atomic<int> m_notificationCount = 0;

    std::mutex m_connectionMutex;
    bool m_isStopping = false;
    int m_silentConnection = -1; // the current one, until its request arrives

    std::thread m_thread;
};

std::span<const StandInServer::Implementation::Operation> StandInServer::Implementation::Operations() {
    static constexpr Operation operations[] = {
        {"Login", &Implementation::LogIn},
        {"KeepAlive", &Implementation::KeepAlive},
        {"GetPlayerState", &Implementation::GetPlayerState},
        {"PostPlayerState", &Implementation::PostPlayerState},
        {"UpdateFriends", &Implementation::UpdateFriends},
        {"PostCustomFriend", &Implementation::PostCustomFriend},
        {"CheckName", &Implementation::CheckName},
        {"GetFriendLeaderboard", &Implementation::GetFriendLeaderboard},
        {"GetLiveStrings", &Implementation::GetLiveStrings},
        {"GetMessages", &Implementation::GetMessages},
        {"PostNotification", &Implementation::PostNotification},
        {"PostPNSToken", &Implementation::Acknowledge},
        {"GetEvents", &Implementation::GetEvents},
        {"EventEnter", &Implementation::EventEnter},
        {"EventData", &Implementation::EventData},
    };
    return operations;
}

StandInServer::StandInServer(const Options& options)
    : m_implementation(std::make_unique<Implementation>(options)) {}
StandInServer::~StandInServer() = default;

void StandInServer::ConnectGame() const { m_implementation->ConnectGame(); }
void StandInServer::DeleteAccount(std::int64_t player) { m_implementation->DeleteAccount(player); }
const std::string& StandInServer::Host() const { return m_implementation->Host(); }
void StandInServer::SetTime(DateTime utc) { m_implementation->SetTime(utc); }
int StandInServer::NotificationCount() const { return m_implementation->NotificationCount(); }

} // namespace Zephrun
