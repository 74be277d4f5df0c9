#pragma once

#include "analytics/pipeline/AnalyticsEventDataHolder.h"

#include <optional>

namespace Zephrun {

// The pipeline's files in the data folder. They hold one JSON object per line. A line that cannot be read is
// skipped, and an error is logged and costs only the lines of that call.
class AnalyticsFiles {
public:
    static std::string EncodeEvents(const AnalyticsBatch& events);
    // Reads the events and deletes the file.
    static AnalyticsBatch TakeEvents(std::string_view fileName);

    static void StoreValue(std::string_view key, std::string_view value);
    // Returns nullopt if there is no file, and an empty string if it lacks the key.
    static std::optional<std::string> FindValue(std::string_view key);
};

} // namespace Zephrun
