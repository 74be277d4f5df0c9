#pragma once

#include "platform/log/Console.h"
#include "publisher/bridge/ZNSDK.h"

namespace Zephrun {

// Receives what the publisher's SDK sends, each message under its own name, and posts the game's errors to
// it.
class ZNSDKBehaviour : public Component {
    REFLECTED
public:
    static ZNSDKBehaviour* Instance() { return Engine::State<Ref<ZNSDKBehaviour>>().Get(); }

    // One line of the game's log. A line repeated at once is posted once.
    void HandleMessage(const std::string& logString, const std::string& logStackTrace, Console::Kind logType);

protected:
    void OnCreate() override;
    void OnDestroy() override;

private:
    void onLoginSuccess(const std::string& message);
    void loginSuccess(const std::string& message) { onLoginSuccess(message); }
    void loginError(const std::string& message);
    void logoutSuccess(const std::string& message);
    void isExitWindow(const std::string& message);
    // The SDK announces these, and nothing in the game waits for them.
    void onLogoutSuccess(const std::string&) {}
    void onLogoutFailed(const std::string&) {}
    void getSubscriptionList(const std::string&) {}

    int m_listener = 0;
    std::string lastLogString;
    std::string lastLogStackTrace;
    Console::Kind lastLogType = Console::Kind::Log;
};

} // namespace Zephrun
