#pragma once

#include "platform/objects/EventList.h"
#include "screens/inbox/InboxPrizeIcon.h"

namespace Zephrun {

// The base class of the boxes and banners that claim an inbox item. It reveals what the claim granted: the
// prizes appear one by one as icons, and then the dialogs of a new sprite, character or membership open.
// PENDING: PrizeReveal. Placeholder: it reveals nothing.
class PrizeReveal : public Component {
    REFLECTED
public:
    // The time from a claim until its last prize appears, in seconds.
    float GetPrizeRevealTime() const { return 0; }

protected:
    // Starts to reveal the prizes in PrizeManager's log. `wasVip` tells whether the player was a member
    // before the claim.
    void RevealPrizes(bool /*wasVip*/) {}

    EventList m_onShowPrize1;
    EventList m_onShowPrize2;
    EventList m_onShowPrize3;
    EventList m_onShowPrize4;
    EventList m_onShowPrize5;
    std::vector<Ref<InboxPrizeIcon>> m_prizeIcons; // in the order in which they appear
    float m_showPrizeStartDelay = 1;               // these are in seconds
    float m_showPrizeDelay = 0.5f;
    float m_showPrizePopupDelay = 0.5f;
};

} // namespace Zephrun
