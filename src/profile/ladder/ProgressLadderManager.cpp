#include "profile/ladder/ProgressLadderManager.h"

DESCRIBE_ENUM(Zephrun::ProgressLadderManager::RewardType, None, MultiplierUpgrade, PrizeBox, Feature,
              CharacterAvailability)

namespace Zephrun {

DESCRIBE_RECORD(ProgressLadderReward, m_name, m_rewardType, m_rewardIdentifier, m_rewardQuantity,
                m_rewardImage, m_text, m_characterInfo, m_disabledByMigration)
DESCRIBE_RECORD(ProgressLadderItem, m_xpThreshold, m_levelRewardList)
DESCRIBE(ProgressLadderManager, MonoSingleton<ProgressLadderManager>, m_progressLadderItemList,
         m_masterColours)

} // namespace Zephrun
