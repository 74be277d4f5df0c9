#pragma once

#include "platform/text/DateTime.h"

#include <memory>
#include <optional>
#include <string>

namespace Zephrun {

// A small game server inside the game's own process. It serves one installation when the settings name no
// real server, over TLS on the loopback address, and keeps its accounts and keys in the data folder. It also
// answers the publisher's gift codes.
class StandInServer {
public:
    struct Options {
        std::string Folder;      // holds the database, the keys and the certificates
        std::string ContentPath; // see ServerContent
        std::string GiftCodeKey; // signs the requests to redeem a gift code
        std::string EventsPath;  // more content, with the live events
        // Whether the system keeps the device's clock right over the network. By default the server asks it.
        std::optional<bool> IsDeviceTimeConfirmed = {};
    };

    // Binds the port and returns; the rest runs on the server's own thread.
    explicit StandInServer(const Options& options);
    ~StandInServer();

    // Changes the settings so that the game uses this server.
    void ConnectGame() const;

    // Deletes the player's account. The server then stops, because the game's next login would create the
    // account again.
    void DeleteAccount(std::int64_t player);

    const std::string& Host() const; // with the port
    // Sets the server's clock, for tests. It stands still until the next call.
    void SetTime(platform::DateTime utc);
    // The number of notifications that players have sent to each other, one for each recipient. For tests.
    int NotificationCount() const;

private:
    class Implementation;
    std::unique_ptr<Implementation> m_implementation;
};

} // namespace Zephrun
