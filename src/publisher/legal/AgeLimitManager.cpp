#include "publisher/legal/AgeLimitManager.h"

#include <limits>

namespace Zephrun {

namespace {

struct AgeRange {
    int32_t Min;
    int32_t Max;
};
constexpr AgeRange Ranges[] = {{2, 6},   {7, 12},  {13, 15},
                               {16, 25}, {26, 40}, {41, std::numeric_limits<int32_t>::max()}};

} // namespace

bool AgeLimitManager::ConvertPlayerAgeToRange(int32_t playerAge, int32_t& min, int32_t& max) {
    min = max = -1;
    for (const AgeRange& range : Ranges) {
        if (playerAge < range.Min || playerAge > range.Max) continue;
        min = range.Min;
        max = range.Max;
        return true;
    }
    return false;
}

} // namespace Zephrun
