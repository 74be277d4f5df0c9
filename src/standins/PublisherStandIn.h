#pragma once

#include <string>

namespace Zephrun {

// Replaces the publisher's SDK on a desktop and logs the player in with this installation's
// PublisherIdentity. It replies with messages in a later frame, opens no port and never logs its arguments.
// Its payments take no money, and its adverts are panels of a few seconds. After each hour of play it reminds
// the player to take a rest. After a game that was killed, it reports the last paid orders again.
// data/settings.xml has the settings that make it fail or answer for the player.
class PublisherStandIn {
public:
    static void Register();
    // After the login, the SDK receives the back key and forwards it to the game.
    static void PressBack();
    // For a player who has deleted the account.
    static void ForgetPaidOrders();
    // The key that the game receives at its login and signs requests with.
    static std::string AppKey();
};

} // namespace Zephrun
