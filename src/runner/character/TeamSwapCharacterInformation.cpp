#include "runner/character/TeamSwapCharacterInformation.h"

namespace Zephrun {

DESCRIBE(TeamSwapCharacterInformation, Component, m_characterButtonImage, m_name, m_abilityDescription,
         m_abilityShortDescription, m_abilityLongDescription, m_abilityUpgradeDescription,
         m_scoreBonusDescription, m_scoreBonusShortDescription, m_scoreBonusLongDescription,
         m_scoreMultiplierType)

} // namespace Zephrun
