#include "screens/inbox/PrizeReveal.h"

#include "platform/drawing/pictures/Picture.h"

namespace Zephrun {

DESCRIBE(InboxPrizeIcon, Component)
DESCRIBE(PrizeReveal, Component, m_onShowPrize1, m_onShowPrize2, m_onShowPrize3, m_onShowPrize4,
         m_onShowPrize5, m_prizeIcons, m_showPrizeStartDelay, m_showPrizeDelay, m_showPrizePopupDelay)

} // namespace Zephrun
