#pragma once

#include "core/Platform.h"

namespace Zephrun {

// The content of the dialog "character_locked_info". It greys the couriers that the player's XP level does
// not reach yet.
class CharacterLockedInfo : public Component {
    REFLECTED
public:
    // Counted from 1.
    int32_t PlayerLevel() const;

protected:
    void OnEnable() override;
};

} // namespace Zephrun
