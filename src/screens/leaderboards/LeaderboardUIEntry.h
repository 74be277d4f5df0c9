#pragma once

#include "store/events/EventLeaderboard.h"

namespace platform {
class Image;
class Text;
} // namespace platform

namespace Zephrun {

class Event;

// One row of a LeaderboardUIController. It belongs to the root of its template, which is made for one type of
// row. Everything but the picture may be missing from a template.
class LeaderboardUIEntry : public Component {
    REFLECTED
public:
    using LeaderboardEntryType = EventLeaderboardScore::LeaderboardEntryType;

    // Shows the row `index` of the leaderboard. Pass null as the event for the friends' leaderboard.
    void SetupEntry(std::shared_ptr<EventLeaderboard> leaderboard, int32_t index,
                    std::shared_ptr<Event> rankingEvent);
    LeaderboardEntryType EntryType() const { return m_type; }
    int64_t PlayerID() const { return m_playerId; }

    // Opens the dialog "friend_info".
    void ShowPlayerInfo();
    // Takes back a friend request.
    void RemoveRequest();

private:
    void ShowPlace() const;
    void ShowPicture(std::shared_ptr<Picture> picture);
    void ShowEventRow();
    void ShowTier();
    void ShowFriendsRow();
    void ShowRequestStatus(EventLeaderboardScore::RequestStatus status);

    // --- Set in the layout ---
    LeaderboardEntryType m_type = LeaderboardEntryType::Player;
    Ref<Text> m_position;
    Ref<Text> m_name;
    Ref<Text> m_score;
    Ref<Text> m_pendingText;
    Ref<Text> m_errorText;
    Ref<Text> m_prizeText;
    Ref<Image> m_image;
    Ref<Image> m_prizeImage;
    Ref<Object> m_imageObject;
    Ref<Object> m_facebookButton; // asks the player to log in to the social network
    Ref<Object> m_PrizeObject;
    Ref<Object> m_boxTag; // contains a text for the prize's quantity
    Ref<Object> m_pendingContent;
    Ref<Object> m_errorContent;
    Ref<Object> m_sentContent; // in m_errorContent, for a request that the server has not answered yet
    Ref<Object> m_changeNameButton;
    std::shared_ptr<Picture> m_noPictureSprite;
    std::vector<Ref<Object>> m_places; // one for each of the first places; the last one is for all others

    int32_t NumEntry = -1; // the index on the leaderboard
    int64_t m_playerId = 0;
    std::shared_ptr<Event> m_rankingEvent;
    std::shared_ptr<EventLeaderboard> m_leaderboard;
};

} // namespace Zephrun
