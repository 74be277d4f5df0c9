#pragma once

#include "publisher/session/MarovoMoveBehaviourSingleton.h"

#include <functional>

namespace Zephrun {

enum class ZNLoginTypeEnum : int32_t { None = 0, Sucess = 1, Fail = 2, Exit = 3 };

// Handles the publisher's login and stores the resulting player identity.
class MarovoSDKInit : public MarovoMoveBehaviourSingleton<MarovoSDKInit> {
    REFLECTED
public:
    using Action = std::function<void()>;

    void InitListener(Action loginSuccess, Action loginoutSuccess, Action loginError);
    void ShowLogin();

    // Called by the ZNSDK bridge with the SDK's replies.
    void LoginSuccess(const std::string& message);
    void LoginoutSuccess(const std::string& message);
    void LoginError(const std::string& message);

    bool Sucess() const { return ZNLoginType == ZNLoginTypeEnum::Sucess; }

    ZNLoginTypeEnum ZNLoginType = ZNLoginTypeEnum::None;
    std::string Open_id; // names the save file and is used as the device id
    std::string User_id;

private:
    Action OnLoginSuccess;
    Action OnLoginoutSuccess;
    Action OnLoginError;
};

} // namespace Zephrun
