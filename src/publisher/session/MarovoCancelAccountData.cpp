#include "publisher/session/MarovoCancelAccountData.h"

#include "platform/text/Parse.h"
#include "publisher/bridge/ZNSDK.h"
#include "publisher/bridge/ZNUtil.h"
#include "publisher/session/MarovoSDKUtil.h"

namespace Zephrun {

void MarovoCancelAccountData::CancelAccountData(ResultAction callback) {
    AccountDataResult = std::move(callback);
    ZNSDK::Instance().cancelAccountData([](const std::string& message) {
        MarovoSDKUtil::Instance().MarovoCancelAccountData().CancelAccountDataCallback(message);
    });
}

void MarovoCancelAccountData::CancelAccountDataCallback(const std::string& message) {
    const std::optional<JsonTree> answer = ZNUtil::JSONParse(message);
    IsSuccess = answer && ParseNumber<int32_t>(answer->Text("code")) == 0;
    if (const ResultAction callback = std::exchange(AccountDataResult, {})) callback(IsSuccess);
}

} // namespace Zephrun
