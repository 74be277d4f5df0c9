#pragma once

#include "core/systems/MonoSingleton.h"
#include "server/records/InboxRecords.h"

#include <list>

namespace Zephrun {

class PQPropertyList;
struct BXSocialUser;
struct KeepAliveResponse;
struct LoginResponse;

// Holds the messages that the game server keeps for the player, and an outbox of messages to the server.
class ServerDispatchMessages : public MonoSingleton<ServerDispatchMessages> {
    REFLECTED
public:
    // One received message.
    class MessageEntry {
    public:
        explicit MessageEntry(MessageItem item) : m_messageItem(std::move(item)) {}

        int64_t MessageID() const { return m_messageItem.m_messageId; }
        int64_t FromID() const { return m_messageItem.m_fromId; }
        // One of MessageItem::Types, unless the server is newer than the game.
        int32_t MessageType() const { return m_messageItem.m_messageType & 15; }
        // The live event that the message is about.
        int32_t EventId() const { return m_messageItem.m_messageType / 16; }
        const std::string& Caption() const { return m_messageItem.m_messageCaption; }
        const std::string& Body() const { return m_messageItem.m_messageBody; }
        int32_t Flags() const { return m_messageItem.m_messageFlags; }
        // Empty without a gift.
        std::string GiftProductId() const { return m_messageItem.m_giftProductId.value_or(""); }
        int32_t GiftQuantity() const { return m_messageItem.m_giftQuantity; }

        // The sender, if it is the player or a friend. ResolveUser() looks the sender up.
        const std::shared_ptr<BXSocialUser>& FromUser() const { return m_fromUser; }
        void ResolveUser();

    private:
        MessageItem m_messageItem;
        std::shared_ptr<BXSocialUser> m_fromUser;
    };

    enum class OutgoingType : int32_t { Send = 0, Delete = 1 };
    struct OutgoingMessage {
        OutgoingType m_type = OutgoingType::Send;
        int64_t m_fromPlayerId = 0;
        int64_t m_toPlayerId = 0; // for Delete, the id of the message
        int64_t m_messageMarker = 0;
        int32_t m_messageType = 0;
        int32_t m_messageFlags = 0;
        std::string m_messageData;
        std::string m_giftProductId;
        int32_t m_giftQuantity = 0;
    };

    // The messages of the last fetch, in the server's order. Null before the first one.
    static const std::vector<MessageEntry>* Messages();
    // The highest message id of that fetch.
    static int64_t LastFetchedMessageId() { return NotNull() ? Instance()->m_lastFetchedMessageId : 0; }

    void OnLogin(const LoginResponse& response);
    void OnKeepAlive(const KeepAliveResponse& response);
    // Drops the previous account's messages.
    void OnAccountChange();
    // Fetches the messages if the game is online.
    static void RefreshMessageInbox();
    // Replaces the messages by those of a successful fetch, and announces them on the event bus.
    void ReceiveMessages(std::vector<MessageItem> messages);

    // Queues a request to delete a message.
    void DeleteMessage(int64_t messageId);
    // Posts the message that is set as the current one. Nothing in this edition sets one.
    void DoPostMessage();

protected:
    void OnCreate() override;

private:
    void Fetch();
    Routine FetchUntilAnswered();
    void Event_OnPropertyStoreSave(PQPropertyList& propertyList);
    void Event_OnPropertyStoreLoad(PQPropertyList& propertyList);

    std::optional<std::vector<MessageEntry>> m_messages;
    int64_t m_lastMessageId = 0; // the newest that the server has announced
    int64_t m_lastFetchedMessageId = 0;
    RoutineHandle m_fetch; // the latest
    std::list<OutgoingMessage> m_outbox;
    OutgoingMessage* m_currentOutgoing = nullptr; // in the outbox
};

} // namespace Zephrun
