#include "screens/inbox/InboxNotification.h"

#include "profile/inbox/InboxManager.h"

namespace Zephrun {

DESCRIBE(InboxNotification, Component, NumInboxItems, m_notificationElement, m_inboxButtonCallout)

int32_t InboxNotification::NumInboxItems() const {
    return InboxManager::NotNull() ? InboxManager::NumItems() : 0;
}

void InboxNotification::OnFrame() {
    if (InboxManager::IsNull() || !m_notificationElement) return;
    m_inboxCalloutNeeded = NumInboxItems() > 0;
    m_notificationElement->SetActive(m_inboxCalloutNeeded);
}

void InboxNotification::OnLate() {
    if (m_inboxCalloutActive == m_inboxCalloutNeeded || !m_inboxButtonCallout) return;
    m_inboxCalloutActive = m_inboxCalloutNeeded;
    m_inboxButtonCallout->SetActive(m_inboxCalloutActive);
}

} // namespace Zephrun
