#include "runner/swap/CharacterSwapController.h"

namespace Zephrun {

DESCRIBE_RECORD(CharacterSwapControllerParameters, m_fallBackDistance, m_characterSwapTime)
DESCRIBE(CharacterSwapController, Component, Deactivate)

} // namespace Zephrun
