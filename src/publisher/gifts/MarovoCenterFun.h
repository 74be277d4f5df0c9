#pragma once

#include <cstdint>
#include <string>
#include <string_view>

namespace Zephrun {

// Signs requests to the publisher's services.
class MarovoCenterFun {
public:
    // Returns the text to sign: the members of a JSON object as "key=value", sorted by key and joined with
    // "&", without "sign", "sign_type" and the empty key. Nothing is escaped.
    static std::string SignSplicing(std::string_view payload);
    // Returns the signature of such a text.
    static std::string Sign(std::string_view payload, std::string_view key) {
        return ToBase64hmac(payload, key);
    }
    static std::string ToBase64hmac(std::string_view text, std::string_view key);
    // Returns the Unix time in whole seconds.
    static int64_t GetTimestamp();
};

} // namespace Zephrun
