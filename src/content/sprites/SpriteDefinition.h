#pragma once

#include "platform/reflection/Describe.h"
#include "shell/SpriteDefines.h"

namespace Zephrun {

// The key that identifies a companion sprite in the database.
struct SpriteDefinition {
    REFLECTED_RECORD
    SpriteDefines::SpriteType Type = SpriteDefines::SpriteType::None;
    std::string Name;

    friend bool operator==(const SpriteDefinition&, const SpriteDefinition&) = default;
};

} // namespace Zephrun
