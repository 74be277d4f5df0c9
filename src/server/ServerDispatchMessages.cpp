#include "server/ServerDispatchMessages.h"

#include "core/events/PQEventDispatch.h"

namespace Zephrun {

DESCRIBE(ServerDispatchMessages, MonoSingleton<ServerDispatchMessages>)

const std::vector<ServerDispatchMessages::MessageEntry>* ServerDispatchMessages::Messages() {
    return NotNull() && Instance()->m_messages ? &*Instance()->m_messages : nullptr;
}

void ServerDispatchMessages::ReceiveMessages(std::vector<MessageItem> messages) {
    int64_t highestId = 0;
    m_messages.emplace();
    for (MessageItem& message : messages) {
        highestId = std::max(highestId, message.m_messageId);
        m_messages->emplace_back(std::move(message));
    }
    if (m_lastFetchedMessageId != 0 && m_lastFetchedMessageId != highestId)
        PQEventDispatch::GenerateEvent(EventNames::OnInboxMessagesHasNewMessage);
    m_lastFetchedMessageId = highestId;
    PQEventDispatch::GenerateEvent(EventNames::OnInboxMessagesFetched);
}

} // namespace Zephrun
