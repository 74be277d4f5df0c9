#pragma once

#include "platform/json/JsonTree.h"

#include <cstdint>
#include <string>

namespace Zephrun {

// The notch of the phone's screen, in pixels.
struct ZNPhoneNotchInfo {
    // Fields without a key keep their value.
    void Read(const platform::JsonTree& info);

    std::string Brand;
    bool Is_Notch_Screen = false;
    int32_t Notch_Height = 0;
    int32_t Notch_Width = 0;
    int32_t Screen_Height = 0;
    int32_t Screen_Width = 0;
    bool Enable = false; // holds usable data
};

} // namespace Zephrun
