#pragma once

#include <string>

namespace Zephrun {

// Replaces the publisher's SDK on a desktop and logs the player in with this installation's
// PublisherIdentity. It replies with messages in a later frame, opens no port and never logs its arguments.
// Its payments take no money, and its adverts are panels of a few seconds. After a game that was killed, it
// reports the last paid orders again.
//
// Optional settings:
//   publisher.login       "error": the first login fails
//   publisher.appKey      the key that signs requests; the default is this installation's key
//   publisher.exitWindow  "true": the distribution channel shows its own exit confirmation
//   publisher.exit        "yes" or "no": answers that confirmation for the player
//   publisher.payment     "yes", "no" or "fail": answers every payment. With "silent" there is no answer.
//   publisher.advert      "yes" or "no": watches every advert to its end, or closes it early. With "none"
//   there are none.
class PublisherStandIn {
public:
    static void Register();
    // After the login, the SDK receives the back key and forwards it to the game.
    static void PressBack();
    // The key that the game receives at its login and signs requests with.
    static std::string AppKey();
};

} // namespace Zephrun
