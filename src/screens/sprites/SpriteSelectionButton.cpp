#include "screens/sprites/SpriteSelectionButton.h"

namespace Zephrun {

DESCRIBE(SpriteSelectionButton, Component, OnClick, m_sprite)

} // namespace Zephrun
