#pragma once

#include "platform/reflection/Describe.h"
#include "shell/SpriteDefines.h"

namespace Zephrun {

// Names a companion sprite of the database.
struct SpriteDefinition {
    REFLECTED_RECORD
    SpriteDefines::SpriteType Type = SpriteDefines::SpriteType::None;
    std::string Name;

    friend bool operator==(const SpriteDefinition&, const SpriteDefinition&) = default;
};

} // namespace Zephrun
