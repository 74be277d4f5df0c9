#pragma once

#include "platform/json/JsonTree.h"
#include "publisher/adverts/ZNADEnums.h"

#include <limits>

namespace Zephrun {

// What the SDK last reported about an advert. A report without a key keeps the earlier value.
struct MarovoADState {
    void Read(const platform::JsonTree& report);

    ZNADStateEnum State = ZNADStateEnum::adNone;
    ZNADPositionEnum PositionType = ZNADPositionEnum::none;
    std::string SubType;
    bool IsComplete = false;       // the advert was watched to its end
    int32_t AdViewConfigWidth = 0; // pixels
    int32_t AdViewConfigHeight = 0;
    std::string AdPositionId;
    std::string AdErrcode;
    std::string AdErrmsg;
};

// One entry of the advert configuration: a source from which the game can fetch adverts of one type.
class MarovoADPosition {
public:
    // The rank of a position that the configuration does not rank.
    static constexpr int32_t DefualtSort = std::numeric_limits<int32_t>::max();

    // Returns nothing if the entry is incomplete. `now` is in real time.
    static std::optional<MarovoADPosition> Read(std::string id, const platform::JsonTree& entry, double now);

    void SetPriorityAndInterval(float interval, int32_t sort) {
        Interval = interval;
        Sort = sort;
    }
    // Returns whether the position may be asked for an advert now, and counts that as a request.
    bool WaitToFetch(double now);
    void ResetFetchTime() { m_preTime = 0; }

    ZNADPositionEnum PositionType = ZNADPositionEnum::none;
    std::string AdPositionId;
    std::string ChannelAd; // the advert's id in the advertising network
    int32_t SubType = 0;
    std::string SubTypeId;
    float Interval = 60;                         // seconds between two requests
    int32_t Sort = 1;                            // lower ranks are asked first
    ZNADStateEnum State = ZNADStateEnum::adNone; // from the last report about this position

private:
    bool m_firstFetch = true;
    double m_preTime = 0; // of the last request, in real time
};

} // namespace Zephrun
