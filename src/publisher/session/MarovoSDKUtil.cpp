#include "publisher/session/MarovoSDKUtil.h"

#include "platform/files/SettingsFile.h"
#include "platform/json/JsonTree.h"
#include "publisher/bridge/ZNSDK.h"

namespace Zephrun {

DESCRIBE(MarovoSDKUtil, MarovoMoveBehaviourSingleton<MarovoSDKUtil>)

void MarovoSDKUtil::InitData() {
    if (!std::exchange(InitOnces, false)) return;
    ZNSDK& sdk = ZNSDK::Instance();
    if (const auto keys = JsonTree::Parse(sdk.getConfigKeys())) m_marovoConfigData.Read(*keys);
    const auto setting = [](std::string_view key) { return SettingsFile::Find(key).value_or(""); };
    sdk.initAliyunParameter(setting("cloudLog.endpoint"), setting("cloudLog.accessKeyId"),
                            setting("cloudLog.accessKeySecret"));
    sdk.setExitWindowListen([this](const std::string& message) { ExitGame(message); });
    if (const auto notch = JsonTree::Parse(sdk.getPhoneNotchInfo())) m_znPhoneNotchInfo.Read(*notch);
}

void MarovoSDKUtil::DispayExit() const { ZNSDK::Instance().DispayExit(); }

void MarovoSDKUtil::ExitGame(const std::string& message) {
    m_haveExit = message == "true";
    if (BackToExitAction) BackToExitAction();
}

} // namespace Zephrun
