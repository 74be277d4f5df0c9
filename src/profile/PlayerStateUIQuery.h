#pragma once

#include "core/Platform.h"

namespace Zephrun {

// Compares the device's profile with the server's for the page "cloud_conflict", which binds to these values.
// They are -1 without a profile or, for the cloud's, without a conflict.
class PlayerStateUIQuery : public Component {
    REFLECTED
public:
    int32_t DeviceGoldRings() const;
    int32_t DeviceKorrinRings() const;
    int32_t DeviceXPLevel() const; // from 1, as players see it
    int32_t CloudGoldRings() const;
    int32_t CloudKorrinRings() const;
    int32_t CloudXPLevel() const; // 0 if the server's profile has no XP
};

} // namespace Zephrun
