/*
 * Turns a JSON object into the text that a signature covers, and computes the signature as the
 * Base64 form of an HMAC-SHA1 over that text.
 */
#include "publisher/gifts/MarovoCenterFun.h"

#include "core/Platform.h"
#include "platform/crypto/Base64.h"
#include "platform/crypto/Hmac.h"
#include "platform/json/JsonTree.h"
#include "publisher/bridge/ZNUtil.h"

#include <map>

namespace Zephrun {

std::string MarovoCenterFun::SignSplicing(std::string_view payload) {
    // Text that cannot be parsed gives an empty result, not an error.
    const std::optional<JsonTree> json = JsonTree::Parse(payload);
    std::map<std::string_view, std::string_view> values;
    if (json) {
        // A repeated name keeps its last value. For example, {"b":"2","a":"1"} becomes "a=1&b=2".
        for (const JsonTree::Member& member : json->Members()) values[member.Name] = member.Value.Text();
    }
    std::string text;
    for (const auto& [key, value] : values) {
        if (key.empty() || key == "sign" || key == "sign_type") continue;
        if (!text.empty()) text += '&';
        text.append(key).append("=").append(value);
    }
    return text;
}

std::string MarovoCenterFun::ToBase64hmac(std::string_view text, std::string_view key) {
    return ToBase64(HmacSha1(key, text));
}

int64_t MarovoCenterFun::GetTimestamp() { return ZNUtil::NowTimestampSecond(); }

} // namespace Zephrun
