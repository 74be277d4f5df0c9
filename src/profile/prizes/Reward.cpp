#include "profile/prizes/Reward.h"

#include "profile/PlayerStateWriter.h"
#include "profile/prizes/PrizeManager.h"

namespace Zephrun {

DESCRIBE(Reward, Component, m_productId, m_integer)

void Reward::Award(bool popup) const {
    PlayerStateWriter writer("Reward Award");
    Award(popup, writer);
    writer.Dispose();
}

void Reward::Award(bool popup, PlayerStateWriter& writer) const {
    PrizeManager::AwardPrizeType(m_productId, m_integer, writer, popup);
}

} // namespace Zephrun
