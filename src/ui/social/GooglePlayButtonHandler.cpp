#include "ui/social/GooglePlayButtonHandler.h"

#include "core/events/PQEventDispatch.h"
#include "server/friends/BXPluginSocial.h"

namespace Zephrun {

DESCRIBE(GooglePlayButtonHandler, Component, Click, m_logInText, m_logOutText, m_onlyShowIfLoggedOut,
         Event_OnSocialLoginSuccess)

void GooglePlayButtonHandler::OnCreate() {
    Component::OnCreate();
    PQEventDispatch::RegisterInterest(EventNames::OnSocialLoginSuccess, this);
}

void GooglePlayButtonHandler::OnEnable() {
    Component::OnEnable();
    ShowState();
}

void GooglePlayButtonHandler::Click() {
    if (!BXPluginSocial::IsGooglePlayLoggedIn()) return BXPluginSocial::GooglePlayLogin();
    BXPluginSocial::GooglePlayLogout();
    if (m_logInText) m_logInText->SetActive(true);
    if (m_logOutText) m_logOutText->SetActive(false);
}

void GooglePlayButtonHandler::ShowState() {
    const bool isLoggedIn = BXPluginSocial::IsGooglePlayLoggedIn();
    if (m_logInText) m_logInText->SetActive(!isLoggedIn);
    if (m_logOutText) m_logOutText->SetActive(isLoggedIn);
    if (isLoggedIn && m_onlyShowIfLoggedOut) Owner().SetActive(false);
}

void GooglePlayButtonHandler::Event_OnSocialLoginSuccess(BXSocialUser&) { ShowState(); }

} // namespace Zephrun
