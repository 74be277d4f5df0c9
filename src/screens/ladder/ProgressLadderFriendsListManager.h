#pragma once

#include "core/systems/MonoSingleton.h"

namespace Zephrun {

// Places the markers of the player and of the player's friends beside the rows of the XP ladder.
// PENDING: ProgressLadderFriendsListManager. Placeholder: no scene holds it, and there are no markers.
class ProgressLadderFriendsListManager : public MonoSingleton<ProgressLadderFriendsListManager> {
    REFLECTED
public:
    // Creates all markers anew.
    void PopulateFriendsList() {}
    // Moves the player's marker to the XP that the ladder has shown.
    static void UpdateFriendsList() {}
    void StopUpdatingFriends() { StopRoutines(); }
};

} // namespace Zephrun
