#pragma once

#include "content/sprites/SpriteDefinition.h"
#include "core/Platform.h"

namespace Zephrun {

// An element of the companion carousel.
class SpriteSelectionButton : public Component {
    REFLECTED
public:
    void OnClick() {}

    SpriteDefinition m_sprite; // the sprite that it shows
};

} // namespace Zephrun
