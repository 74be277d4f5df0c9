#pragma once

#include "platform/json/JsonTree.h"

namespace Zephrun {

// The helpers of the publisher's layer. Those for adverts and order files will join with their users.
class ZNUtil {
public:
    // Parses a message from the SDK. Returns nullopt if it is not valid JSON.
    static std::optional<platform::JsonTree> JSONParse(std::string_view message) {
        return platform::JsonTree::Parse(message);
    }
};

} // namespace Zephrun
