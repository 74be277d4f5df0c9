#pragma once

#include "content/sprites/SpriteDefinition.h"
#include "platform/drawing/Color.h"

#include <memory>

namespace platform {
class Picture;
}

namespace Zephrun {

// A kind of companion sprite in the database.
// PENDING: Sprite. Placeholder: it has only what a run and the store read, and no sprite exists.
class Sprite {
public:
    const std::string& Name() const { return m_definition.Name; }
    SpriteDefines::SpriteType Type() const { return m_definition.Type; }

    SpriteDefinition m_definition;
    int32_t m_uniqueId = 0;
    platform::Color m_primaryColour;
};

// One companion sprite that the player owns.
// PENDING: SpriteInstance. Placeholder: it has no level, picture or effect, and nothing creates one.
class SpriteInstance {
public:
    // Shows or hides the sign that the sprite's behaviour is in force.
    void SetEffectActive(bool /*active*/) {}
    int32_t GetAbstractLevel() const { return 0; }
    std::shared_ptr<platform::Picture> DisplayImage() const { return nullptr; }

    const Sprite* m_parent = nullptr;
};

} // namespace Zephrun
