#pragma once

#include "platform/json/JsonTree.h"

namespace Zephrun {

// Helper functions of the publisher's layer.
// PENDING: ZNUtil, MarovoSDKAD, MarovoSDKPay. The helpers for adverts, timestamps and files are missing.
class ZNUtil {
public:
    // Parses a message from the SDK. Returns nullopt if it is not valid JSON.
    static std::optional<platform::JsonTree> JSONParse(std::string_view message) {
        return platform::JsonTree::Parse(message);
    }
};

} // namespace Zephrun
