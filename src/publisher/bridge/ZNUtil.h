#pragma once

#include "platform/json/JsonTree.h"

namespace Zephrun {

// The helpers of the publisher's layer. Those for adverts and order files will join with their users.
class ZNUtil {
public:
    // What the SDK has sent; none when it is no JSON.
    static std::optional<platform::JsonTree> JSONParse(std::string_view message) {
        return platform::JsonTree::Parse(message);
    }
};

} // namespace Zephrun
