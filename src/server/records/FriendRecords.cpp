/*
 * Gives reflection the field lists of the records that synchronise, add and remove friends.
 */
#include "server/records/FriendRecords.h"

namespace Zephrun {

// In CustomFriendResponse the friend list is optional, so a missing list differs from having no
// friends.
DESCRIBE_RECORD(ActiveFriend, m_playerId, m_facebookId, m_gamecenterId, m_type)
DESCRIBE_RECORD(FriendEntry, m_type, m_friendId)
DESCRIBE_RECORD(UpdateFriendsRequest, m_friendListsHash, m_socialFriends)
DESCRIBE_RECORD(UpdateFriendsResponse, m_status, m_activeFriends)
DESCRIBE_RECORD(CustomFriendRequest, m_action, m_friendCode, m_friendId)
DESCRIBE_RECORD(CustomFriendResponse, m_status, m_result, m_activeFriends)

} // namespace Zephrun
