#pragma once

#include "platform/reflection/Describe.h"

#include <string>
#include <vector>

namespace Zephrun {

// A request to redeem a gift code. Its members are sent in this order.
struct GiftCodeActivityToJsonClass {
    REFLECTED_RECORD
    std::string cp_open_id; // the player's account at the publisher
    std::string gift_code;
    int32_t app_id = 0;
    std::string signature; // made while this member is empty; see MarovoCenterFun
    int32_t platform_id = 0;
    int64_t event_time_client = 0; // Unix time in seconds
};

// The answer of the publisher's service.
struct GiftCodeActivityCallbackClass {
    REFLECTED_RECORD
    int32_t code = 0;    // 0 on success
    std::string data;    // a JSON array of rewards
    std::string message; // why the code was refused
    // The game's own server repeats its answer until the profile that it receives contains this receipt.
    // Other services send none.
    std::string receipt;
};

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
