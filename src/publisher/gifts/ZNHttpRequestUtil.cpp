/*
 * Redeems gift codes by filling in a request record, signing it and posting it through a
 * ZnRequestHttpApi component. Instance creates that component on its first use, so callers never
 * set it up themselves. A request that cannot be built or has no valid address ends in the
 * callback with a failure, before anything is sent. GetGiftCodeActivityReward later turns the
 * service's answer into a list of rewards.
 */
#include "publisher/gifts/ZNHttpRequestUtil.h"

#include "core/log/PQOutput.h"
#include "platform/files/SettingsFile.h"
#include "platform/json/RecordJson.h"
#include "publisher/gifts/MarovoCenterFun.h"
#include "publisher/session/MarovoSDKInit.h"
#include "publisher/session/MarovoSDKUtil.h"

namespace Zephrun {

ZNHttpRequestUtil& ZNHttpRequestUtil::Instance() {
    auto& instance = Engine::State<ZNHttpRequestUtil>();
    instance.Init();
    return instance;
}

void ZNHttpRequestUtil::Init() {
    // Instance calls this each time, so the check keeps a second host object from being made while
    // the first component exists.
    if (m_api) return;
    Object& host = Object::Make("ZNHttpRequestUtil");
    Scenes::MakePersistent(host);
    m_api = &host.Add<ZnRequestHttpApi>();
}

std::string ZNHttpRequestUtil::ServerUrl() { return SettingsFile::Get("giftCodes.address"); }

void ZNHttpRequestUtil::RequestGiftCodeVerifyNew(const std::string& code, Callback callback) {
    const MarovoConfigData& configuration = MarovoSDKUtil::Instance().MarovoConfigData();
    const std::optional<int32_t> application = ParseNumber<int32_t>(configuration.app_id);
    const std::optional<int32_t> platformId = ParseNumber<int32_t>(configuration.platform_id);
    if (!application || !platformId) {
        PQOutput::LogError(Format("The publisher's app_id \"{0}\" and platform_id \"{1}\" must be numbers",
                                  configuration.app_id, configuration.platform_id));
        // The callback runs before this method returns, so a caller must be ready for it when it
        // makes the request.
        return callback(false, "");
    }
    GiftCodeActivityToJsonClass request;
    request.cp_open_id = MarovoSDKInit::Instance().Open_id;
    request.gift_code = code;
    request.app_id = *application;
    request.platform_id = *platformId;
    request.event_time_client = MarovoCenterFun::GetTimestamp();
    // The signature covers the other fields, so they must all be set by now. A field changed after
    // this line would no longer match it.
    request.signature =
        MarovoCenterFun::Sign(MarovoCenterFun::SignSplicing(ToJson(request)), configuration.app_key);
    RequestHttpPost(std::move(callback), "/v2/gift/verify_new", ToJson(request));
}

void ZNHttpRequestUtil::RequestHttpPost(Callback callback, const std::string& path, const std::string& body) {
    const std::string address = ServerUrl();
    if (!address.starts_with("https://")) {
        PQOutput::LogError(
            Format("The setting giftCodes.address must begin with https://, not \"{0}\"", address));
        return callback(false, "");
    }
    m_api->RequestHttpPost(std::move(callback), address + path, body);
}

std::optional<std::vector<GiftCodeActivityRewardClass>>
ZNHttpRequestUtil::GetGiftCodeActivityReward(std::string_view json, std::string_view key) {
    const std::optional<JsonTree> object = JsonTree::Parse(json);
    const JsonTree* const member = object ? object->Find(key) : nullptr;
    // Text that is not JSON ends here as well, as does a missing key.
    if (!member) return std::nullopt;
    // The service sends the array as a text.
    const std::optional<JsonTree> array =
        member->GetKind() == JsonTree::Kind::Scalar ? JsonTree::Parse(member->Text()) : *member;
    if (!array || array->GetKind() != JsonTree::Kind::Array) return std::nullopt;
    std::vector<GiftCodeActivityRewardClass> rewards;
    // The amounts stay texts, and the name stays empty until GiftCodeRewards::Grant fills it in.
    for (const JsonTree::Member& reward : array->Members())
        rewards.push_back(
            {std::string(reward.Value.Text("item_id")), std::string(reward.Value.Text("num")), ""});
    return rewards;
}

} // namespace Zephrun
