#pragma once

#include <cstdint>

namespace Zephrun {

// The state of an advert. The SDK reports it by these names.
enum class ZNADStateEnum : int32_t {
    adNone = 0,
    adFetch = 1,
    adFetchSuccess = 2,
    adFetchFail = 3,
    adShow = 4,
    adShowSuccess = 5,
    adShowFail = 6,
    adClose = 7,
    adClick = 8,
    adShowCmplete = 9,
    adError = 10,
    adFinsh = 11
};

// The kinds of adverts. The configuration uses the numbers, and the SDK's reports use the names.
enum class ZNADPositionEnum : int32_t {
    none = 0,
    reward = 1,
    banner = 2,
    interstitial = 3,
    native = 4,
    later = 5
};

} // namespace Zephrun
