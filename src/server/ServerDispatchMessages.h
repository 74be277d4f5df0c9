#pragma once

#include "core/systems/MonoSingleton.h"
#include "server/records/InboxRecords.h"

namespace Zephrun {

// Holds the messages that the game server keeps for the player.
// PENDING: ServerDispatchMessages, ServerDispatch. It never fetches messages, and the outbox is missing.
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

    private:
        MessageItem m_messageItem;
    };

    // The messages of the last fetch, in the server's order. Null before the first one.
    static const std::vector<MessageEntry>* Messages();
    // The highest message id of that fetch.
    static int64_t LastFetchedMessageId() { return NotNull() ? Instance()->m_lastFetchedMessageId : 0; }

    // Replaces the messages by those of a successful fetch, and announces them on the event bus.
    void ReceiveMessages(std::vector<MessageItem> messages);

private:
    std::optional<std::vector<MessageEntry>> m_messages;
    int64_t m_lastFetchedMessageId = 0;
};

} // namespace Zephrun
