#pragma once

#include "platform/json/JsonTree.h"
#include "publisher/adverts/ZNADEnums.h"

namespace Zephrun {

// Helper functions of the publisher's layer.
class ZNUtil {
public:
    // Parses a message from the SDK. Returns nullopt if it is not valid JSON.
    static std::optional<platform::JsonTree> JSONParse(std::string_view message) {
        return platform::JsonTree::Parse(message);
    }
    // These return nullopt for an unknown name.
    static std::optional<ZNADStateEnum> GetZNADStateEnum(std::string_view name);
    static std::optional<ZNADPositionEnum> GetZNADPositionEnum(std::string_view name);

    // The current Unix time, rounded down.
    static int64_t NowTimestampMillisecond();
    static int64_t NowTimestampSecond();

    // --- Small text files. The paths come from FullFilePath. ---
    static std::string FullFilePath(std::string_view fileName);
    static std::optional<std::string> LoadFileData(const std::string& path);
    static void SaveFileData(const std::string& path, std::string_view content, bool append);
    static void DeleteFile(const std::string& path);
};

} // namespace Zephrun
