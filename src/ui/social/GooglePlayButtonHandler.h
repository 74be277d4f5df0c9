#pragma once

#include "core/Platform.h"

namespace Zephrun {

struct BXSocialUser;

// A button that logs in to the device's game service, or out of it.
class GooglePlayButtonHandler : public Component {
    REFLECTED
public:
    void Click();

protected:
    void OnCreate() override;
    void OnEnable() override;

private:
    void ShowState();
    void Event_OnSocialLoginSuccess(BXSocialUser& user);

    Ref<Object> m_logInText;
    Ref<Object> m_logOutText;
    bool m_onlyShowIfLoggedOut = false;
};

} // namespace Zephrun
