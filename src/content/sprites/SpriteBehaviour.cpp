/*
 * Describes the base classes of the behaviours and their factor tables to reflection, which every
 * concrete behaviour builds on.
 */
#include "content/sprites/SpriteBehaviour.h"

namespace Zephrun {

DESCRIBE_RECORD(SpriteBehaviourValuesFloat, m_durableLevelFactors, m_consumableFactor)
DESCRIBE_RECORD(SpriteBehaviourValuesInt, m_durableLevelFactors, m_consumableFactor)
DESCRIBE(SpriteBehaviour, Component)
DESCRIBE(FloatSpriteBehaviour, SpriteBehaviour, m_behaviourValues)
DESCRIBE(IntSpriteBehaviour, SpriteBehaviour, m_behaviourValues)

} // namespace Zephrun
