#pragma once

#include <cstdint>
#include <string_view>

namespace Zephrun {

// The SDK's names for the states and kinds of adverts. The game reads them as ZNADStateEnum and
// ZNADPositionEnum.
struct ZNStatic {
    static constexpr std::string_view AD_FETCH_SUCCESS = "adFetchSuccess";
    static constexpr std::string_view AD_FETCH_FAIL = "adFetchFail";
    static constexpr std::string_view AD_SHOW_SUCCESS = "adShowSuccess";
    static constexpr std::string_view AD_SHOW_FAIL = "adShowFail";
    static constexpr std::string_view AD_CLOSE = "adClose";
    static constexpr std::string_view AD_CLICK = "adClick";
    static constexpr std::string_view AD_SHOW_COMPLETE = "adShowCmplete";
    static constexpr std::string_view AD_INTERSTITIAL = "interstitial";
    static constexpr std::string_view AD_BANNER = "banner";
    static constexpr std::string_view AD_REWARD = "reward";
    static constexpr std::string_view AD_NATIVE = "native";
};

// The ids of the SDK's sample events.
struct ZNEvent {
    static constexpr int32_t PGEvent = 0;
    static constexpr int32_t LoadAdSuccessID = 1;
    static constexpr int32_t LoadAdFailID = 2;
};

} // namespace Zephrun
