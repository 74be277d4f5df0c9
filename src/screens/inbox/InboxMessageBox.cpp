#include "screens/inbox/InboxMessageBox.h"

#include "platform/interface/Rectangle.h"
#include "platform/interface/ScrollView.h"

namespace Zephrun {

DESCRIBE(InboxMessageBox, Component, MessageTitle, MessageBody)
DESCRIBE(InboxMessageHeight, platform::Layout, limit)

void InboxMessageHeight::LayOut() {
    auto* view = Get<platform::Rectangle>();
    const auto* scroll = Get<platform::ScrollView>();
    if (!view || !scroll || !scroll->content) return;
    view->ResizeFromAnchor({view->Size().x, std::min(scroll->content->Size().y, limit)});
}

} // namespace Zephrun
