#include "screens/hud/SpriteBehaviourOverlay.h"

namespace Zephrun {

DESCRIBE(SpriteBehaviourOverlay, OverlayPage)

} // namespace Zephrun
