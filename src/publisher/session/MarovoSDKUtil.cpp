#include "publisher/session/MarovoSDKUtil.h"

#include "platform/files/SettingsFile.h"
#include "publisher/bridge/ZNSDK.h"
#include "publisher/bridge/ZNUtil.h"

namespace Zephrun {

DESCRIBE(MarovoSDKUtil, MarovoMoveBehaviourSingleton<MarovoSDKUtil>)

void MarovoSDKUtil::InitData() {
    if (!std::exchange(InitOnces, false)) return;
    ZNSDK& sdk = ZNSDK::Instance();
    if (const auto keys = ZNUtil::JSONParse(sdk.getConfigKeys())) m_marovoConfigData.Read(*keys);
    const auto setting = [](std::string_view key) { return SettingsFile::Find(key).value_or(""); };
    sdk.initAliyunParameter(setting("cloudLog.endpoint"), setting("cloudLog.accessKeyId"),
                            setting("cloudLog.accessKeySecret"));
    sdk.setExitWindowListen([](const std::string& message) { Instance().ExitGame(message); });
    // PENDING: MarovoSDKUtil. The reminder, the log store's name and the configuration callbacks are missing.
    if (const auto notch = ZNUtil::JSONParse(sdk.getPhoneNotchInfo())) m_znPhoneNotchInfo.Read(*notch);
}

int64_t MarovoSDKUtil::ConvertDateTimeToUtc(DateTime date) {
    return std::chrono::round<std::chrono::seconds>(date.ToUtc() - DateTime::FromUnixMilliseconds(0)).count();
}

void MarovoSDKUtil::DispayExit() const { ZNSDK::Instance().DispayExit(); }

void MarovoSDKUtil::ExitGame(const std::string& message) {
    m_haveExit = message == "true";
    if (BackToExitAction) BackToExitAction();
}

} // namespace Zephrun
