#include "publisher/bridge/ZNSDKBehaviour.h"

#include "platform/text/Format.h"

namespace Zephrun {

DESCRIBE(ZNSDKBehaviour, Component, onLoginSuccess, loginSuccess, loginError, logoutSuccess, isExitWindow,
         onLogoutSuccess, onLogoutFailed, getSubscriptionList)

namespace {

constexpr std::size_t longestPost = 10240; // bytes

void Tell(const ZNSDK::Listener& listener, const std::string& message) {
    if (listener) listener(message);
}

// A character split at the cut reads as U+FFFD.
std::string ReturenString(std::string text) {
    if (text.size() <= longestPost) return text;
    text.resize(longestPost);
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

void ZNSDKBehaviour::onLoginSuccess(const std::string& message) {
    Tell(ZNSDK::Instance().onloginSuccessAction, message);
}
void ZNSDKBehaviour::loginError(const std::string& message) {
    Tell(ZNSDK::Instance().onloginErrorAction, message);
}
void ZNSDKBehaviour::logoutSuccess(const std::string& message) {
    Tell(ZNSDK::Instance().onlogoutSuccessAction, message);
}
void ZNSDKBehaviour::isExitWindow(const std::string& message) {
    Tell(ZNSDK::Instance().onExitAction, message);
}

} // namespace Zephrun
