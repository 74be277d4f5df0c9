#pragma once

#include "core/Platform.h"

namespace Zephrun {

struct BXSocialUser;

// A button that logs in to the player's social account, or out of it. The first login is rewarded by the
// dialog "facebook_login_confirm".
class FacebookButtonHandler : public Component {
    REFLECTED
public:
    void Click();

protected:
    void OnEnable() override;
    void OnDisable() override;

private:
    void ShowState(bool isLoggedIn);
    Routine OfferReward();
    void Event_OnSocialLoginSuccess(BXSocialUser& user);
    void Event_OnSocialLogoutSuccess(BXSocialUser& user);

    Ref<Object> m_logInText;
    Ref<Object> m_logOutText;
    bool m_onlyShowIfLoggedOut = false;
    bool m_buttonClicked = false; // the login under way was started by this button
};

} // namespace Zephrun
