/*
 * Keeps the player's login state, friends and avatars for Facebook and GameCenter. Login and
 * friend requests are answered on the device: they build a message of lines from the device id and
 * the tables below and hand it straight to the On... handlers. The handlers update the Slot of the
 * network and the shared friend list, then announce the change through PQEventDispatch. Avatars
 * pass through a queue that a routine started in OnCreate empties slowly. OnFrame ends a login
 * wait that takes too long.
 */
#include "server/friends/BXPluginSocial.h"

#include "analytics/Telemetry.h"
#include "analytics/TrackingEvent.h"
#include "core/events/PQEventDispatch.h"
#include "core/save/PQPropertyList.h"
#include "platform/device/Device.h"
#include "platform/drawing/pictures/Picture.h"
#include "platform/net/HttpRequest.h"
#include "platform/objects/Random.h"
#include "platform/text/Parse.h"
#include "publisher/legal/AgeLimitManager.h"
#include "publisher/legal/ZephrunLegalPlugin.h"
#include "publisher/plugin/Utils.h"

DESCRIBE_ENUM(Zephrun::BXSocialNetworkType, Facebook, GameCenter, Max)

namespace Zephrun {

DESCRIBE(BXPluginSocial, Component, m_placeholderFriendIcon, Event_PlayerStateLoadComplete,
         Event_OnPropertyStoreSave, Event_OnPropertyStoreLoad)

namespace {

// The name under which the flag is saved. Changing it would lose the flag in existing saves.
constexpr std::string_view autoLoginKey = "SocialAutoLogin";
constexpr float secondsBetweenAvatars = 5;
const BXPluginSocial::Users noFriends; // not a static local, whose first use in a run may allocate

constexpr BXPluginSocial::FFriend gcFriendsList[] = {
    {"Random Fake Friend", "1234-5678-91"},
    {"Really Fake Friend", "1234-5678-92"},
    {"晚风", "5D0A41C7-93BE-4F16-8A2D-71C60E95B3F8"},
    {"小舟", "A82F6E13-0B7D-4C59-9E41-D35B8F20C6A7"},
    {"北极星", "3C97D1B4-E826-4A0F-B57C-0F9146E2D8AB"},
};
// Also read by LogInAs, which gives a device whose id is listed here the name that goes with it.
constexpr BXPluginSocial::FFriend fbFriendsList[] = {
    {"林夏", "4b1f0c9d27e85a63f70e91c84dd25b3a6e0f1897"},
    {"阿岚", "c83e57a1f04b92d6685ce1370bda94f2517e8c06"},
    {"陈默", "09d4b6e2715fac3880e3f15d92c7640b8ea1d53f"},
    {"雨桐", "e71a30fd8c465b92d07be8142f9c53a6b1d804e7"},
    {"老周", "5f92c8047b1de36a940fd8e25c71b3a08d46f19e"},
    {"青禾", "b20e74d95a8f13c6e6d1028bf57c4938a0e35d71"},
    {"一鸣", "8ad36f1540e7c92bb5f8017ed64ca2390c9b17e5"},
    {"苏晴", "31c5e90b7f4ad82606b9ec53d1f7284ea85d0cb9"},
    {"飞鱼", "d60b81f3e24c79a51d8e0f96b73ca5420fe8196c"},
};

std::span<const BXPluginSocial::FFriend> FriendsOf(BXSocialNetworkType network) {
    if (network == BXSocialNetworkType::GameCenter) return gcFriendsList;
    return fbFriendsList;
}

// A final line break adds no empty line, but blank lines in between are kept, so the positions of
// later lines hold: "a\n\nb\n" gives "a", "" and "b".
std::vector<std::string> SplitLines(std::string_view message) {
    std::vector<std::string> lines;
    while (!message.empty()) {
        const std::size_t end = std::min(message.find('\n'), message.size());
        lines.emplace_back(message.substr(0, end));
        message.remove_prefix(std::min(end + 1, message.size()));
    }
    return lines;
}

// A line that the message lacks reads as empty, so the handlers can take short messages.
std::string LineAt(const std::vector<std::string>& lines, std::size_t index) {
    return index < lines.size() ? lines[index] : std::string();
}

} // namespace

// Null until OnCreate has run, which is why the static methods that outside code may call early
// test it.
BXPluginSocial* BXPluginSocial::Instance() { return Engine::State<Ref<BXPluginSocial>>().Get(); }

void BXPluginSocial::OnCreate() {
    Component::OnCreate();
    Engine::State<Ref<BXPluginSocial>>() = this;
    StartRoutine(FetchAvatars());
}

void BXPluginSocial::OnStart() {
    Component::OnStart();
    PQEventDispatch::RegisterInterest(EventNames::PlayerStateLoadComplete, this);
    PQEventDispatch::RegisterInterest(EventNames::OnPropertyStoreSave, this);
    PQEventDispatch::RegisterInterest(EventNames::OnPropertyStoreLoad, this);
}

std::string_view BXPluginSocial::NetworkToString(BXSocialNetworkType network) {
    return network == BXSocialNetworkType::GameCenter ? "gc" : "fb";
}

BXSocialNetworkType BXPluginSocial::StringToNetwork(std::string_view word) {
    // Any word but "gc", even an empty one, means Facebook.
    return word == "gc" ? BXSocialNetworkType::GameCenter : BXSocialNetworkType::Facebook;
}

// --- The player ---

std::shared_ptr<BXSocialUser> BXPluginSocial::LocalUser(BXSocialNetworkType network) {
    // Max has no slot, so it must be turned away before SlotOf. The user is returned whether or
    // not they are logged in; LocalLoggedIn tells which.
    if (!Instance() || network >= BXSocialNetworkType::Max) return nullptr;
    return Instance()->SlotOf(network).m_me;
}

// Facebook is asked first, so its user is returned when both networks are logged in.
std::shared_ptr<BXSocialUser> BXPluginSocial::Me() {
    for (const BXSocialNetworkType network :
         {BXSocialNetworkType::Facebook, BXSocialNetworkType::GameCenter}) {
        if (LocalLoggedIn(network)) return LocalUser(network);
    }
    return nullptr;
}

bool BXPluginSocial::LocalLoggedIn(BXSocialNetworkType network) {
    return Instance() && network < BXSocialNetworkType::Max && Instance()->SlotOf(network).m_loggedIn;
}

bool BXPluginSocial::FullLogin() { return Instance() && Instance()->m_fullLogin; }

void BXPluginSocial::InitialAutoLogin() {
    BXPluginSocial* const plugin = Instance();
    if (!plugin) return;
    if (plugin->m_autoLoginSocial) return Login();
    // Without automatic login, Facebook counts as finished at once. Setting `m_loginStarted` lets
    // OnFrame's time limit run in case GameCenter never finishes.
    plugin->m_loginStarted = true;
    plugin->NotifyLoginComplete(BXSocialNetworkType::Facebook);
}

void BXPluginSocial::LogInAs(BXSocialNetworkType network) {
    const std::string id = Utils::GetDeviceId();
    std::string name = Device::Name();
    for (const FFriend& known : fbFriendsList) {
        if (known.id == id) name = known.name;
    }
    OnLoginSuccess(Format("{0}\n{1}\n{2}", NetworkToString(network), id, name));
}

void BXPluginSocial::Login() {
    if (!Instance()) return;
    // The success events are sent inside this call, and so come before OnSocialLoginStarted.
    LogInAs(BXSocialNetworkType::Facebook);
    Instance()->m_loginStarted = true;
    PQEventDispatch::GenerateEvent(EventNames::OnSocialLoginStarted);
}

void BXPluginSocial::LoginGC() {
    if (!Instance()) return;
    Slot& slot = Instance()->SlotOf(BXSocialNetworkType::GameCenter);
    slot.m_loggedIn = slot.m_logInComplete = false;
    LogInAs(BXSocialNetworkType::GameCenter);
}

void BXPluginSocial::OnLoginSuccess(const std::string& message) {
    BXPluginSocial& plugin = *Instance();
    const std::vector<std::string> lines = SplitLines(message);
    const BXSocialNetworkType network = StringToNetwork(LineAt(lines, 0));
    Slot& slot = plugin.SlotOf(network);
    // The user object is changed in place, so those who already hold the pointer see the new id.
    // The old id is kept for the telemetry call below.
    const std::string previousId = std::exchange(slot.m_me->id, LineAt(lines, 1));
    slot.m_me->network = network;
    slot.m_me->name = LineAt(lines, 2);
    slot.m_loggedIn = true;
    Telemetry::A18_PlayerIDChange(EnumName(network), previousId, slot.m_me->id);
    plugin.StartRoutine(SendLoginTrackEventWhenPossible(network));
    PQEventDispatch::GenerateEvent(EventNames::OnSocialLoginSuccess, *slot.m_me);
    if (network == BXSocialNetworkType::Facebook) {
        // Saved with the game, so that InitialAutoLogin logs in again on a later run.
        plugin.m_autoLoginSocial = true;
        RequestAvatarImage(Me());
    }
    plugin.NotifyLoginComplete(network);
}

void BXPluginSocial::OnLoginFail(const std::string& message) {
    const BXSocialNetworkType network = StringToNetwork(message);
    Instance()->SlotOf(network).m_loggedIn = false;
    PQEventDispatch::GenerateEvent(EventNames::OnSocialLoginFail, network);
    // A failed login also counts as finished, so that one network cannot hold up the other.
    Instance()->NotifyLoginComplete(network);
}

void BXPluginSocial::NotifyLoginComplete(BXSocialNetworkType network) {
    SlotOf(network).m_logInComplete = true;
    // True only once every slot has finished, successfully or not. The event is sent again for
    // each login that finishes after that.
    m_fullLogin = std::ranges::all_of(m_slots, &Slot::m_logInComplete);
    if (m_fullLogin) PQEventDispatch::GenerateEvent(EventNames::OnSocialLoginComplete);
}

void BXPluginSocial::OnFrame() {
    Component::OnFrame();
    // The clock runs only while a login has started and not all networks have finished. Past
    // MaxLoginTimeout all slots are marked finished, so that whoever waits for
    // OnSocialLoginComplete can go on.
    if (!m_loginStarted || m_fullLogin) return;
    m_elapsedLoginWaitTime += Time::Delta();
    if (m_elapsedLoginWaitTime <= MaxLoginTimeout) return;
    m_elapsedLoginWaitTime = 0;
    m_fullLogin = true;
    for (Slot& slot : m_slots) slot.m_logInComplete = true;
    PQEventDispatch::GenerateEvent(EventNames::OnSocialLoginComplete);
}

void BXPluginSocial::Logout() {
    BXPluginSocial* const plugin = Instance();
    if (!IsSocialLoggedIn())
        return PQEventDispatch::GenerateEvent(EventNames::OnSocialLogoutFail, BXSocialNetworkType::Facebook);
    Slot& slot = plugin->SlotOf(BXSocialNetworkType::Facebook);
    slot.m_loggedIn = slot.m_logInComplete = slot.m_friendsComplete = false;
    // Clearing `m_autoLoginSocial` as well keeps the next start from logging straight back in.
    plugin->m_fullLogin = plugin->m_loginStarted = plugin->m_autoLoginSocial = false;
    slot.m_me->id.clear();
    plugin->m_friends.clear();
    PQEventDispatch::GenerateEvent(EventNames::OnSocialLogoutSuccess, *slot.m_me);
    // Sent although `m_fullLogin` has just become false, so listeners cannot take this event as
    // proof that someone is logged in.
    PQEventDispatch::GenerateEvent(EventNames::OnSocialLoginComplete);
}

Routine BXPluginSocial::SendLoginTrackEventWhenPossible(BXSocialNetworkType network) {
    while (!TrackingEvent::Inited()) co_await NextFrame();
    const bool isFacebook = network == BXSocialNetworkType::Facebook;
    TrackingEvent::Send("af_complete_registration",
                        {{"af_registration_method", isFacebook ? "facebook" : "gamecenter"}});
}

void BXPluginSocial::Event_PlayerStateLoadComplete(const PlayerState&) {
    StartRoutine(WaitToInitialiseSocialSdks());
}

Routine BXPluginSocial::WaitToInitialiseSocialSdks() {
    // IsNull is tested first because Instance is dereferenced right after it. The loop looks again
    // each frame until access is granted.
    while (ZephrunLegalPlugin::IsNull() || !ZephrunLegalPlugin::Instance()->AccessGranted())
        co_await NextFrame();
    if (!AgeLimitManager::IsFeatureBlocked(AgeLimitManager::FeatureAgeRangeGated::Social))
        m_sdksInitialised = true;
}

// --- Friends ---

const BXPluginSocial::Users& BXPluginSocial::Friends() {
    return Instance() ? Instance()->m_friends : noFriends;
}

bool BXPluginSocial::IsFriendsComplete() {
    return Instance() && std::ranges::all_of(Instance()->m_slots, [](const Slot& slot) {
               // A network whose login finished without success has no friends to wait for and
               // counts as complete.
               return slot.m_logInComplete && (!slot.m_loggedIn || slot.m_friendsComplete);
           });
}

void BXPluginSocial::RequestFriendsList(BXSocialNetworkType network) {
    const std::shared_ptr<BXSocialUser> me = LocalUser(network);
    if (!me) return;
    int32_t count = 0;
    std::string list;
    for (const FFriend& known : FriendsOf(network)) {
        // The player's own entry is left out and must not be counted, since `count` tells the
        // handler how many pairs follow.
        if (known.id == me->id) continue;
        ++count;
        list.append(known.id).append("\n").append(known.name).append("\n");
    }
    OnGetFriends(Format("{0}\n{1}\n{2}", NetworkToString(network), count, list));
}

void BXPluginSocial::OnGetFriends(const std::string& message) {
    BXPluginSocial& plugin = *Instance();
    const std::vector<std::string> lines = SplitLines(message);
    const BXSocialNetworkType network = StringToNetwork(LineAt(lines, 0));
    const int32_t count = ParseNumber<int32_t>(LineAt(lines, 1)).value_or(0);
    for (int32_t i = 0; i < count && std::size_t(i) * 2 + 3 < lines.size(); ++i) {
        const std::string& id = lines[i * 2 + 2];
        // Friends already known by id are skipped, so that asking for the list again adds no
        // duplicates.
        if (std::ranges::count(plugin.m_friends, id, &BXSocialUser::id) > 0) continue;
        const auto added =
            std::make_shared<BXSocialUser>(BXSocialUser{network, id, lines[i * 2 + 3], nullptr});
        plugin.m_friends.push_back(added);
        RequestAvatarImage(added);
    }
    plugin.SlotOf(network).m_friendsComplete = true;
    PQEventDispatch::GenerateEvent(EventNames::OnSocialGetFriends, plugin.m_friends);
}

void BXPluginSocial::OnFriendInvited(const std::string&) {
    PQEventDispatch::GenerateEvent(EventNames::InviteClosed);
}

// --- Avatars ---

void BXPluginSocial::RequestAvatarImage(const std::shared_ptr<BXSocialUser>& user) {
    if (!user || user->avatarImage || !Instance()) return;
    auto& queue = Instance()->m_avatarImageQueue;
    // Compares pointers, not ids, and covers only users still waiting in the queue.
    if (std::ranges::count(queue, user) == 0) queue.push_back(user);
}

Routine BXPluginSocial::FetchAvatars() {
    while (true) {
        if (!m_avatarImageQueue.empty()) {
            // The copy keeps the user alive once the queue has let go of its own pointer.
            const std::shared_ptr<BXSocialUser> user = m_avatarImageQueue.front();
            m_avatarImageQueue.pop_front();
            // The image may have arrived by another way while the user was queued.
            if (!user->avatarImage) StartRoutine(DoGetAvatarImage(user));
        }
        // Waits whether or not there was work, so at most one avatar is started in each interval.
        co_await Seconds(secondsBetweenAvatars);
    }
}

Routine BXPluginSocial::DoGetAvatarImage(std::shared_ptr<BXSocialUser> user) {
    co_await Seconds(Random::Range(2.0f, 4.0f));
    // Looked up only after the wait, because Logout may have emptied `m_friends` in the meantime.
    // In that case there is no image and no event.
    const auto found = std::ranges::find(m_friends, user->id, &BXSocialUser::id);
    if (found == m_friends.end()) co_return;
    (*found)->avatarImage = m_placeholderFriendIcon;
    PQEventDispatch::GenerateEvent(EventNames::OnSocialImageLoaded, user->id);
}

void BXPluginSocial::OnImageLoadedAndroid(const std::string& message) {
    const std::vector<std::string> lines = SplitLines(message);
    // The message holds the network, the player id and the image address, one on each line.
    Instance()->StartRoutine(
        Instance()->FetchHTTPImage(StringToNetwork(LineAt(lines, 0)), LineAt(lines, 1), LineAt(lines, 2)));
}

// The strings are taken by value because the download outlasts the call that started it.
Routine BXPluginSocial::FetchHTTPImage(BXSocialNetworkType network, std::string playerId,
                                       std::string address) {
    std::shared_ptr<Picture> picture;
    constexpr std::size_t shortestAddress = 6;
    // With a shorter address nothing is downloaded and `picture` stays null. The user's image is
    // then cleared, and the event is still sent.
    if (address.size() >= shortestAddress) {
        HttpRequest request = HttpRequest::Get(address);
        request.Send();
        while (!request.IsFinished()) co_await NextFrame();
        // A failed download or an unreadable image ends the routine, which leaves the old image in
        // place and sends no event.
        if (request.StatusCode() != 200) co_return;
        std::optional<Pixels> pixels = Pixels::Decode(std::as_bytes(std::span(request.Body())));
        if (!pixels) co_return;
        picture = Picture::FromPixels(*std::move(pixels));
    }
    std::shared_ptr<BXSocialUser> target = SlotOf(network).m_me;
    // Logout empties the player's own id, so an empty `playerId` would match it. The first test
    // sends that case to the friend list instead.
    if (playerId.empty() || target->id != playerId) {
        const auto found = std::ranges::find(m_friends, playerId, &BXSocialUser::id);
        if (found == m_friends.end()) co_return;
        target = *found;
    }
    target->avatarImage = picture;
    PQEventDispatch::GenerateEvent(EventNames::OnSocialImageLoaded, playerId);
}

// --- Saving ---

void BXPluginSocial::Event_OnPropertyStoreSave(PQPropertyList& propertyList) {
    propertyList.AddProperty(autoLoginKey, m_autoLoginSocial);
}

void BXPluginSocial::Event_OnPropertyStoreLoad(PQPropertyList& propertyList) {
    // The present value is passed along as the fallback for a save that lacks the key.
    m_autoLoginSocial = propertyList.AsBool(autoLoginKey, m_autoLoginSocial);
}

} // namespace Zephrun
