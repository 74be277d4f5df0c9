#pragma once

#include "platform/reflection/Describe.h"

#include <string>
#include <vector>

namespace Zephrun {

// One reward of a gift code, as the publisher's service describes it.
struct GiftCodeActivityRewardClass {
    REFLECTED_RECORD
    std::string item_id; // an integer above 0 for a reward that can be granted
    std::string num;
    std::string name; // the identifier of a localised text
};

struct GiftCodeActivityCallbackClassList {
    REFLECTED_RECORD
    std::vector<GiftCodeActivityRewardClass> data;
};

} // namespace Zephrun
