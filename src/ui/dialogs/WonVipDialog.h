#pragma once

#include "core/Platform.h"

namespace Zephrun {

// The content of the dialog "won_VIP", which announces the hours of membership that the player has won.
class WonVipDialog : public Component {
    REFLECTED
public:
    std::string VipDescription() const;
    // Whether there are hours to announce.
    bool m_showRewardText() const { return VipHours != 0; }

    int32_t VipHours = 0;
    bool VipExtension = false; // the player was a member already
};

} // namespace Zephrun
