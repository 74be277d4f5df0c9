#include "publisher/bridge/ZNSDKBehaviour.h"

#include "platform/text/Format.h"

namespace Zephrun {

DESCRIBE(ZNSDKBehaviour, Component, onLoginSuccess, loginSuccess, loginError, logoutSuccess, isExitWindow,
         cancelAccountDataCallback, load_ad_config_success, load_ad_config_fail, adStatus, paySuccess,
         onPayVerifySuccess, payFail, onPayVerifyFail, payCancel, paying, order_id, getCapture,
         onLogoutSuccess, onLogoutFailed, getSubscriptionList, shareSuccess, shareCancel, shareError,
         loaderSuccess, loaderFail, getFriendsList, gravityMsg, gyroscopeMsg, locationMsg, photoAlbumSuccess,
         photoAlbumError, pushMsg, pushToken, pushErrorMsg, is_first_run, getHotUpdateConfigCallback,
         verifyResultCallback, startVerifyActivityCallback, startVerifyActivityFailed, verifyIDCardCallback,
         verifyIDCardFailed, remainingTimeCallback, realNameResultCallback, getABTestVersionCallBack,
         VESSA_SHARE_CALLBACK, permissionRequestResult)

namespace {

constexpr std::size_t maxPostSize = 10240; // bytes

// Truncates the text to `maxPostSize` bytes. A character that is cut in half becomes U+FFFD.
std::string ReturenString(std::string text) {
    if (text.size() <= maxPostSize) return text;
    text.resize(maxPostSize);
    return FromUtf16(ToUtf16(text));
}

std::string_view FormatFor(Console::Kind logType) {
    switch (logType) {
    case Console::Kind::Error:
        return "Error: {0}\nstack trace: {1}";
    case Console::Kind::Assertion:
        return "Assert: {0}\nstack trace: {1}";
    case Console::Kind::Exception:
        return "nException: {0}\nstack trace: {1}";
    default:
        return {};
    }
}

} // namespace

void ZNSDKBehaviour::OnCreate() {
    Ref<ZNSDKBehaviour>& instance = Engine::State<Ref<ZNSDKBehaviour>>();
    if (!instance) instance = this;
    m_listener =
        Console::AddListener([this](std::string_view text, std::string_view stack, Console::Kind kind) {
            HandleMessage(std::string(text), std::string(stack), kind);
        });
}

void ZNSDKBehaviour::OnDestroy() { Console::RemoveListener(m_listener); }

void ZNSDKBehaviour::HandleMessage(const std::string& logString, const std::string& logStackTrace,
                                   Console::Kind logType) {
    const ZNSDK& sdk = ZNSDK::Instance();
    if (!sdk.bIsCollcetLog || (logString.empty() && logStackTrace.empty())) return;
    if (logString == lastLogString && logStackTrace == lastLogStackTrace && logType == lastLogType) return;
    lastLogString = logString;
    lastLogStackTrace = logStackTrace;
    lastLogType = logType;
    const std::string_view format = FormatFor(logType);
    if (!format.empty()) sdk.postErrorLog(ReturenString(Format(format, logString, logStackTrace)));
}

void ZNSDKBehaviour::Notify(ZNSDK::Listener ZNSDK::*listener, Message message) {
    // Call a copy, because the listener may replace itself.
    if (const ZNSDK::Listener current = ZNSDK::Instance().*listener) current(message);
}

} // namespace Zephrun
