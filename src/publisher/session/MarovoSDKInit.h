#pragma once

#include "publisher/session/MarovoMoveBehaviourSingleton.h"

#include <functional>

namespace Zephrun {

enum class ZNLoginTypeEnum : int32_t { None = 0, Sucess = 1, Fail = 2, Exit = 3 };

// The publisher's login and the identity that it yields.
class MarovoSDKInit : public MarovoMoveBehaviourSingleton<MarovoSDKInit> {
    REFLECTED
public:
    using Action = std::function<void()>;

    void InitListener(Action loginSuccess, Action loginoutSuccess, Action loginError);
    void ShowLogin();

    // The bridge hands these the SDK's answers.
    void LoginSuccess(const std::string& message);
    void LoginoutSuccess(const std::string& message);
    void LoginError(const std::string& message);

    bool Sucess() const { return ZNLoginType == ZNLoginTypeEnum::Sucess; }

    ZNLoginTypeEnum ZNLoginType = ZNLoginTypeEnum::None;
    std::string Open_id; // names the save file and stands for the device
    std::string User_id;

private:
    Action OnLoginSuccess;
    Action OnLoginoutSuccess;
    Action OnLoginError;
};

} // namespace Zephrun
