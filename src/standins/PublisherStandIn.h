#pragma once

namespace Zephrun {

// Answers on a desktop in the place of the publisher's SDK: logs the player in under an identity of this
// installation. It answers by messages in a later frame, opens no port and prints nothing that it is handed.
//
// Settings: "publisher.login" is "success", or "error" once, then success; "publisher.appKey" signs requests.
class PublisherStandIn {
public:
    static void Announce();
    // The phone's layer takes the back key and tells the game: this channel has no exit dialog of its own.
    static void PressBack();
};

} // namespace Zephrun
