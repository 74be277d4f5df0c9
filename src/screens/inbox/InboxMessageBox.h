#pragma once

#include "core/Platform.h"
#include "platform/interface/Layout.h"

namespace Zephrun {

// The content of the dialog "inbox_message", which shows a message of the inbox. The caller sets both texts.
class InboxMessageBox : public Component {
    REFLECTED
public:
    std::string MessageTitle;
    std::string MessageBody;
};

// Makes a scroll view as high as its content, up to a limit. The server's texts can have any length.
class InboxMessageHeight : public platform::Layout {
    REFLECTED
public:
    float limit = 0;

protected:
    void LayOut() override;
};

} // namespace Zephrun
