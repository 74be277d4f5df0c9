#pragma once

#include "publisher/gifts/GiftCodeRecords.h"
#include "publisher/gifts/ZnRequestHttpApi.h"

namespace Zephrun {

// The publisher's HTTP services, of which the game uses one: the gift codes. The setting "giftCodes.address"
// is their address, which must use https.
class ZNHttpRequestUtil {
public:
    using Callback = ZnRequestHttpApi::Callback;

    static ZNHttpRequestUtil& Instance();

    // Without a slash at the end.
    static std::string ServerUrl();
    // Redeems a gift code. A successful answer is a GiftCodeActivityCallbackClass.
    void RequestGiftCodeVerifyNew(const std::string& code, Callback callback);
    void RequestHttpPost(Callback callback, const std::string& path, const std::string& body);
    // Reads the array of rewards under `key`, without their names. Returns nothing if there is no such array.
    static std::optional<std::vector<GiftCodeActivityRewardClass>>
    GetGiftCodeActivityReward(std::string_view json, std::string_view key);

private:
    void Init();

    Ref<ZnRequestHttpApi> m_api;
};

} // namespace Zephrun
