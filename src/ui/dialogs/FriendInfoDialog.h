#pragma once

#include "ui/dialogs/ServerAnswerWait.h"
#include "ui/pages/DialogPage.h"

#include <memory>

namespace platform {
class Image;
class Picture;
class Text;
} // namespace platform

namespace Zephrun {

class CharacterSpecificContent;
class EventLeaderboard;
class Sprite;
struct CustomFriendResponse;

// The dialog "friend_info": a player of a leaderboard, with the team of the best run. It can remove a friend
// who was added by code. Any part may be missing from the layout.
class FriendInfoDialog : public DialogPage {
    REFLECTED
public:
    // Selects whom the dialog shows: nobody without a leaderboard. Call this before opening it.
    static void SetLeaderboardIndex(std::shared_ptr<EventLeaderboard> leaderboard, int32_t index);

    void Show(const Value& parameters) override;
    void RemoveFriend();
    // Until the server has answered, the dialog cannot be closed.
    bool IsRemoving() const { return m_answer.IsWaiting(); }
    bool CanClose() const { return !IsRemoving(); }
    // False for the made-up rivals.
    bool HasTeam() const { return m_hasTeam; }

protected:
    void OnCreate() override;
    void OnFrame() override;

private:
    void ShowTeamSlot(int32_t slot);
    void ShowRelationship() const;
    static std::shared_ptr<Picture> GetSpriteImage(const Sprite& sprite, int32_t level);
    void OnRemoved();
    void Event_RemoveCustomFriendResponse(const CustomFriendResponse& response);

    // --- Set in the layout ---
    Ref<Text> m_userName;
    Ref<Text> m_userScore;
    Ref<Image> m_userImage;
    Ref<Image> m_userRank;
    Ref<Object> m_vipImage;
    // Marks for friends of the two social networks.
    Ref<Object> m_facebookFriendButton;
    Ref<Object> m_gamecenterFriendButton;
    Ref<Object> m_removeFriendButton;
    Ref<CharacterSpecificContent> m_character0;
    Ref<CharacterSpecificContent> m_character1;
    Ref<CharacterSpecificContent> m_character2;
    Ref<Image> m_sprite0;
    Ref<Image> m_sprite1;
    Ref<Image> m_sprite2;

    std::shared_ptr<Picture> m_defaultProfilePic;
    // An answer may rebuild the leaderboard while the dialog is open, so the player is found by this id.
    int64_t m_playerId = -1;
    ServerAnswerWait m_answer;
    bool m_hasTeam = false;
};

} // namespace Zephrun
