#pragma once

namespace Zephrun {

// Answers on a desktop in the place of the publisher's SDK: logs the player in under an identity of this
// installation. It answers by messages in a later frame, opens no port and prints nothing that it is handed.
// PENDING: MarovoSDKPay, MarovoSDKAD, MarovoSDKUtil. Payments, adverts and web pages only log an error.
//
// Settings, all of which may be left out:
//   publisher.login       "error": the first login fails
//   publisher.appKey      signs requests; else a key of this installation
//   publisher.exitWindow  "true": the channel asks itself whether the player wants to leave
//   publisher.exit        "yes" or "no": answers that question in the player's place
class PublisherStandIn {
public:
    static void Announce();
    // From the login on the phone's layer takes the back key and tells the game.
    static void PressBack();
};

} // namespace Zephrun
