#pragma once

#include "platform/json/JsonTree.h"

#include <cstdint>
#include <string>

namespace Zephrun {

// Describes the notch in the phone's screen. Sizes are in pixels.
struct ZNPhoneNotchInfo {
    // A field keeps its value if its key is missing.
    void Read(const platform::JsonTree& info);

    std::string Brand;
    bool Is_Notch_Screen = false;
    int32_t Notch_Height = 0;
    int32_t Notch_Width = 0;
    int32_t Screen_Height = 0;
    int32_t Screen_Width = 0;
    bool Enable = false; // true once usable data has been read
};

} // namespace Zephrun
