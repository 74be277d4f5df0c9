#include "core/unused/log/PQDebug.h"

#include "platform/text/Format.h"

namespace Zephrun {

std::string PQDebug::FormatMemorySize(int64_t sizeInBytes) {
    constexpr std::pair<int64_t, std::string_view> units[] = {
        {1 << 30, "GB"}, {1 << 20, "MB"}, {1 << 10, "KB"}};
    for (const auto& [size, name] : units) {
        if (sizeInBytes > size)
            return platform::Format("{0:F2}{1}", static_cast<float>(sizeInBytes) / static_cast<float>(size),
                                    name);
    }
    return platform::Format("{0}B", sizeInBytes);
}

} // namespace Zephrun
