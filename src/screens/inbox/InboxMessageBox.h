#pragma once

#include "core/Platform.h"

namespace Zephrun {

// The content of the dialog "inbox_message", which shows a message of the inbox. The caller sets both texts.
class InboxMessageBox : public Component {
    REFLECTED
public:
    std::string MessageTitle;
    std::string MessageBody;
};

} // namespace Zephrun
