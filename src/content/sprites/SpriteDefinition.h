#pragma once

#include "platform/reflection/Describe.h"
#include "shell/SpriteDefines.h"

namespace Zephrun {

// The key that identifies a companion sprite in the database and in the saved profile.
struct SpriteDefinition {
    REFLECTED_RECORD
    SpriteDefines::SpriteType Type = SpriteDefines::SpriteType::None;
    std::string Name; // of the sprite's object in the catalogue

    static SpriteDefinition Create(SpriteDefines::SpriteType type, std::string_view name) {
        return {type, std::string(name)};
    }
    static SpriteDefinition CreateEmpty() { return {}; }
    void Reset() { *this = {}; }
    bool IsValid() const { return Type != SpriteDefines::SpriteType::None; }
    int32_t GetHashCode() const;

    friend bool operator==(const SpriteDefinition&, const SpriteDefinition&) = default;
};

} // namespace Zephrun
