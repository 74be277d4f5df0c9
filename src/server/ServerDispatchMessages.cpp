#include "server/ServerDispatchMessages.h"

#include "core/events/PQEventDispatch.h"
#include "core/save/PQPropertyStore.h"
#include "server/ServerDispatch.h"
#include "server/calls/ServerOperations.h"
#include "server/friends/BXPluginSocial.h"
#include "shell/PQBuildConfiguration.h"

namespace Zephrun {

DESCRIBE(ServerDispatchMessages, MonoSingleton<ServerDispatchMessages>, Event_OnPropertyStoreSave,
         Event_OnPropertyStoreLoad)

namespace {

constexpr std::string_view outboxCountKey = "ServerDispatch_OutboxCount";

std::optional<std::string> BuildType() {
    switch (PQBuildConfiguration::Current()) {
    case PQBuildConfiguration::Build::Development:
        return "dev";
    case PQBuildConfiguration::Build::QA:
        return "qa";
    default:
        return {};
    }
}

std::string PlayerFullName() {
    for (const BXSocialNetworkType network :
         {BXSocialNetworkType::Facebook, BXSocialNetworkType::GameCenter}) {
        if (BXPluginSocial::LocalLoggedIn(network)) return BXPluginSocial::LocalUser(network)->name;
    }
    return {};
}

} // namespace

void ServerDispatchMessages::OnCreate() {
    MonoSingleton::OnCreate();
    PQEventDispatch::RegisterInterest(EventNames::OnPropertyStoreSave, this);
    PQEventDispatch::RegisterInterest(EventNames::OnPropertyStoreLoad, this);
}

// --- The inbox ---

const std::vector<ServerDispatchMessages::MessageEntry>* ServerDispatchMessages::Messages() {
    return NotNull() && Instance()->m_messages ? &*Instance()->m_messages : nullptr;
}

void ServerDispatchMessages::OnLogin(const LoginResponse& response) {
    m_lastMessageId = response.m_latestMessageId;
    if (response.m_latestMessageCount > 0) Fetch();
}

void ServerDispatchMessages::OnKeepAlive(const KeepAliveResponse& response) {
    if (response.m_lastMessageId <= m_lastMessageId) return;
    m_lastMessageId = response.m_lastMessageId;
    Fetch();
}

void ServerDispatchMessages::OnAccountChange() {
    m_fetch.Stop();
    m_messages.reset();
    m_lastFetchedMessageId = 0;
    PQEventDispatch::GenerateEvent(EventNames::OnInboxMessagesFetched);
}

void ServerDispatchMessages::RefreshMessageInbox() {
    if (NotNull() && ServerDispatch::IsServerOnline()) Instance()->Fetch();
}

// Replaces the fetch that is still under way. Its list could arrive late and lack a message that the player
// has claimed since: the profile would forget the claim, and the next list would bring the prize again.
void ServerDispatchMessages::Fetch() {
    m_fetch.Stop();
    m_fetch = StartRoutine(FetchUntilAnswered());
}

// The server announces each message only once between two logins.
Routine ServerDispatchMessages::FetchUntilAnswered() {
    float secondsToWait = 30;
    std::optional<std::vector<MessageItem>> messages;
    while (true) {
        Routine attempt = WQNetGetMessages::send([&](int32_t, const GetMessagesResponse* response) {
            if (response) messages = response->m_messages;
        });
        co_await attempt;
        if (messages) break;
        // The session has its own pauses while the server is down or busy.
        do {
            co_await Seconds(secondsToWait);
        } while (!ServerDispatch::IsServerOnline());
        secondsToWait *= 2; // an error may be there to stay
    }
    ReceiveMessages(*std::move(messages));
}

void ServerDispatchMessages::ReceiveMessages(std::vector<MessageItem> messages) {
    // The server removes claimed messages from its list, so the player can still reach the rest.
    constexpr std::size_t maxMessages = 1000;
    int64_t highestId = 0;
    m_messages.emplace();
    for (MessageItem& message : messages) {
        highestId = std::max(highestId, message.m_messageId);
        if (m_messages->size() < maxMessages) m_messages->emplace_back(std::move(message));
    }
    const int64_t previousId = std::exchange(m_lastFetchedMessageId, highestId);
    if (previousId != 0 && previousId != highestId)
        PQEventDispatch::GenerateEvent(EventNames::OnInboxMessagesHasNewMessage);
    PQEventDispatch::GenerateEvent(EventNames::OnInboxMessagesFetched);
}

void ServerDispatchMessages::MessageEntry::ResolveUser() {
    const ServerDispatchFriends* const friends = ServerDispatch::FriendsDispatch();
    if (!friends) return;
    if (const ActiveFriend* const sender = friends->FindUser(FromID()))
        m_fromUser = friends->FindSocialUser(sender->m_facebookId ? *sender->m_facebookId
                                                                  : sender->m_gamecenterId.value_or(""));
    else if (FromID() == ServerDispatch::LocalPlayerID())
        m_fromUser = BXPluginSocial::Me();
}

// --- The outbox ---

void ServerDispatchMessages::DeleteMessage(int64_t messageId) {
    constexpr int64_t timeBits = int64_t(1) << 48;
    OutgoingMessage& message = m_outbox.emplace_back();
    message.m_type = OutgoingType::Delete;
    message.m_fromPlayerId = ServerDispatch::LocalPlayerID();
    message.m_toPlayerId = messageId;
    message.m_messageMarker = timeBits | (Time::UtcNow().ToUnixMilliseconds() & (timeBits - 1));
    PQPropertyStore::Save();
}

void ServerDispatchMessages::DoPostMessage() {
    if (!m_currentOutgoing || m_currentOutgoing->m_type != OutgoingType::Send) return;
    PostMessageRequest request;
    request.m_buildType = BuildType();
    request.m_playerFullName = PlayerFullName();
    MessageItem& item = request.m_message;
    item.m_fromId = m_currentOutgoing->m_fromPlayerId;
    item.m_toId = m_currentOutgoing->m_toPlayerId;
    item.m_messageType = m_currentOutgoing->m_messageType;
    item.m_messageFlags = m_currentOutgoing->m_messageFlags;
    item.m_giftProductId = m_currentOutgoing->m_giftProductId;
    item.m_giftQuantity = m_currentOutgoing->m_giftQuantity;
    item.m_messageBody = m_currentOutgoing->m_messageData;
    item.m_messageMarker = m_currentOutgoing->m_messageMarker;
    StartRoutine(WQNetPostMessage::send(request, [this](int32_t, const PostMessageResponse* response) {
        if (!response) return;
        m_outbox.remove_if([this](const OutgoingMessage& message) { return &message == m_currentOutgoing; });
        m_currentOutgoing = nullptr;
    }));
}

void ServerDispatchMessages::Event_OnPropertyStoreSave(PQPropertyList& propertyList) {
    propertyList.AddProperty(outboxCountKey, m_outbox.size());
    int index = 0;
    for (const OutgoingMessage& message : m_outbox) {
        const std::string prefix = Format("ServerDispatch_Outbox{0}_", index++);
        propertyList.AddProperty(prefix + "Type", static_cast<int32_t>(message.m_type));
        propertyList.AddProperty(prefix + "FromPlayerId", message.m_fromPlayerId);
        propertyList.AddProperty(prefix + "ToPlayerId", message.m_toPlayerId);
        propertyList.AddProperty(prefix + "MessageType", message.m_messageType);
        propertyList.AddProperty(prefix + "MessageFlags", message.m_messageFlags);
        propertyList.AddProperty(prefix + "MessageData", message.m_messageData);
        propertyList.AddProperty(prefix + "GiftProductId", message.m_giftProductId);
        propertyList.AddProperty(prefix + "GiftQuantity", message.m_giftQuantity);
        propertyList.AddProperty(prefix + "MsgMarker", message.m_messageMarker);
    }
}

void ServerDispatchMessages::Event_OnPropertyStoreLoad(PQPropertyList& propertyList) {
    m_outbox.clear();
    m_currentOutgoing = nullptr;
    for (int32_t i = 0; i < propertyList.AsInt(outboxCountKey); ++i) {
        const std::string prefix = Format("ServerDispatch_Outbox{0}_", i);
        if (!propertyList.PropertyValid(prefix + "Type")) break; // a damaged count must not stall the start
        OutgoingMessage& message = m_outbox.emplace_back();
        message.m_type = static_cast<OutgoingType>(propertyList.AsInt(prefix + "Type"));
        message.m_fromPlayerId = propertyList.AsLong(prefix + "FromPlayerId");
        message.m_toPlayerId = propertyList.AsLong(prefix + "ToPlayerId");
        message.m_messageType = propertyList.AsInt(prefix + "MessageType");
        message.m_messageFlags = propertyList.AsInt(prefix + "MessageFlags");
        message.m_messageData = propertyList.AsString(prefix + "MessageData");
        message.m_giftProductId = propertyList.AsString(prefix + "GiftProductId");
        message.m_giftQuantity = propertyList.AsInt(prefix + "GiftQuantity");
        message.m_messageMarker = propertyList.AsLong(prefix + "MsgMarker");
    }
}

} // namespace Zephrun
