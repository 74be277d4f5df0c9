#pragma once

#include "core/Platform.h"

namespace Zephrun {

// The badge of an inbox button. It is shown while the inbox has items.
class InboxNotification : public Component {
    REFLECTED
public:
    int32_t NumInboxItems() const;

protected:
    void OnFrame() override;
    void OnLate() override;

private:
    Ref<Object> m_notificationElement; // the badge
    Ref<Object> m_inboxButtonCallout;  // draws attention to the button
    bool m_inboxCalloutActive = false;
    bool m_inboxCalloutNeeded = false;
};

} // namespace Zephrun
