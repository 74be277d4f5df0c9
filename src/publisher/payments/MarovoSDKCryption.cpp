#include "publisher/payments/MarovoSDKCryption.h"

#include "platform/files/SettingsFile.h"
#include "publisher/session/MarovoSDKInit.h"
#include "publisher/session/MarovoSDKUtil.h"

namespace Zephrun {

DESCRIBE(MarovoSDKCryption, MarovoMoveBehaviourSingleton<MarovoSDKCryption>)

void MarovoSDKCryption::Init() { m_key = SettingsFile::Get("textCipher.key"); }

void MarovoSDKCryption::InitData() {
    if (!std::exchange(InitOnces, false)) return;
    const MarovoConfigData& configuration = MarovoSDKUtil::Instance().MarovoConfigData();
    m_key += MarovoSDKInit::Instance().Open_id + configuration.app_id + configuration.channel_id;
}

} // namespace Zephrun
