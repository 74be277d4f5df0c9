#pragma once

#include "core/Platform.h"

#include <deque>
#include <memory>
#include <string>

namespace platform {
class Picture;
}

namespace Zephrun {

class PlayerState;
class PQPropertyList;

// The two slots for social networks. Max stands for no network.
enum class BXSocialNetworkType : int32_t { Facebook = 0, GameCenter = 1, Max = 2 };

struct BXSocialUser {
    BXSocialNetworkType network = BXSocialNetworkType::Facebook;
    std::string id; // empty until a login
    std::string name;
    std::shared_ptr<platform::Picture> avatarImage; // null until it has arrived
};

// The player's identity on social networks, and their friends there. This edition talks to no network: a
// login takes the publisher's account, and the friends are made up. The functions that take a `message` are
// those that a network's plug-in would call.
class BXPluginSocial : public Component {
    REFLECTED
public:
    using Users = std::vector<std::shared_ptr<BXSocialUser>>;
    struct FFriend {
        std::string_view name;
        std::string_view id;
    };

    static constexpr float MaxLoginTimeout = 25; // seconds

    // --- The player. Without a plug-in object nobody is logged in. ---

    static std::shared_ptr<BXSocialUser> LocalUser(BXSocialNetworkType network);
    // The user of the first network that is logged in, or null.
    static std::shared_ptr<BXSocialUser> Me();
    static bool LocalLoggedIn(BXSocialNetworkType network);
    static bool IsSocialLoggedIn() { return LocalLoggedIn(BXSocialNetworkType::Facebook); }
    static bool IsLoggedIn() { return Me() != nullptr; }
    // Whether every network has either logged in or failed. An ordinary start ends with a timeout.
    static bool FullLogin();

    static void InitialAutoLogin();
    static void Login();
    static void LoginGC();
    static void Logout();
    static void OnLoginSuccess(const std::string& message);
    static void OnLoginFail(const std::string& message);

    // --- Friends ---

    static const Users& Friends();
    // Whether the friends of all networks have arrived.
    static bool IsFriendsComplete();
    static void RequestFriendsList(BXSocialNetworkType network);
    static void OnGetFriends(const std::string& message);
    static void RequestAvatarImage(const std::shared_ptr<BXSocialUser>& user);
    static void OnImageLoadedAndroid(const std::string& message);

    // "fb" and "gc".
    static std::string_view NetworkToString(BXSocialNetworkType network);
    static BXSocialNetworkType StringToNetwork(std::string_view word);

    // --- What the networks of this edition do not offer ---

    static void OnFriendInvited(const std::string& message);
    static void OnFriendInviteFailed(const std::string& message) { OnFriendInvited(message); }
    static void ReportAchievement(std::string_view /*achievementIdentifier*/, float /*percentComplete*/) {}
    static void DisplayAchievements() {}
    static void GooglePlayLogin() {}
    static void GooglePlayLogout() {}
    static bool IsGooglePlayLoggedIn() { return false; }
    static void SocialInitialise() {}
    static void ShareScreenshot(std::string_view /*uri*/, std::string_view /*subtitle*/,
                                std::string_view /*dialogTitle*/) {}
    static void Share(std::string_view /*message*/, std::string_view /*storeLink*/) {}
    static void InviteUser(const BXSocialUser& /*user*/, std::string_view /*heading*/,
                           std::string_view /*message*/) {}
    static void InviteSelect(std::string_view /*heading*/, std::string_view /*message*/) {}

protected:
    void OnCreate() override;
    void OnStart() override;
    void OnFrame() override;

private:
    struct Slot {
        std::shared_ptr<BXSocialUser> m_me = std::make_shared<BXSocialUser>();
        bool m_loggedIn = false;
        bool m_logInComplete = false;
        bool m_friendsComplete = false;
    };

    static BXPluginSocial* Instance();
    static void LogInAs(BXSocialNetworkType network);
    Slot& SlotOf(BXSocialNetworkType network) { return m_slots.at(static_cast<std::size_t>(network)); }
    void NotifyLoginComplete(BXSocialNetworkType network);

    Routine WaitToInitialiseSocialSdks();
    static Routine SendLoginTrackEventWhenPossible(BXSocialNetworkType network);
    Routine FetchAvatars();
    Routine DoGetAvatarImage(std::shared_ptr<BXSocialUser> user);
    Routine FetchHTTPImage(BXSocialNetworkType network, std::string playerId, std::string address);

    void Event_PlayerStateLoadComplete(const PlayerState& state);
    void Event_OnPropertyStoreSave(PQPropertyList& propertyList);
    void Event_OnPropertyStoreLoad(PQPropertyList& propertyList);

    std::array<Slot, 2> m_slots;
    Users m_friends; // of both networks
    std::deque<std::shared_ptr<BXSocialUser>> m_avatarImageQueue;
    bool m_loginStarted = false;
    bool m_fullLogin = false;
    float m_elapsedLoginWaitTime = 0;
    bool m_sdksInitialised = false;
    bool m_autoLoginSocial = false;                   // saved
    std::shared_ptr<Picture> m_placeholderFriendIcon; // the avatar of every friend
};

} // namespace Zephrun
