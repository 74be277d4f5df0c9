#pragma once

#include "core/Platform.h"

namespace Zephrun {

// The content of the dialog "won_VIP", which announces the hours of membership that the player has won.
// PENDING: WonVipDialog. Placeholder: the dialog has no page, so it never opens.
class WonVipDialog : public Component {
    REFLECTED
public:
    int32_t VipHours = 0;
    bool VipExtension = false; // the player was a member already
};

} // namespace Zephrun
