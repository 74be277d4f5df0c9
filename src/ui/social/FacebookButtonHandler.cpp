#include "ui/social/FacebookButtonHandler.h"

#include "core/events/PQEventDispatch.h"
#include "profile/PlayerState.h"
#include "server/friends/BXPluginSocial.h"
#include "ui/pages/PageIdentifiers.h"
#include "ui/stacks/DialogSystem.h"

namespace Zephrun {

DESCRIBE(FacebookButtonHandler, Component, Click, m_logInText, m_logOutText, m_onlyShowIfLoggedOut,
         Event_OnSocialLoginSuccess, Event_OnSocialLogoutSuccess)

namespace {

constexpr float secondsToReward = 0.5f;

struct SocialLoginState {
    bool s_loginHandled = false; // the first login since the start of the game
};

bool IsRewardDue() { return PlayerState::Instance() && !PlayerState::Instance()->FacebookLoginRewarded; }

} // namespace

void FacebookButtonHandler::OnEnable() {
    Component::OnEnable();
    PQEventDispatch::RegisterInterest(EventNames::OnSocialLogoutSuccess, this);
    PQEventDispatch::RegisterInterest(EventNames::OnSocialLoginSuccess, this);
    const bool isLoggedIn = BXPluginSocial::IsSocialLoggedIn();
    ShowState(isLoggedIn);
    if (isLoggedIn && m_onlyShowIfLoggedOut) Owner().SetActive(false);
}

void FacebookButtonHandler::OnDisable() {
    PQEventDispatch::UnregisterAllInterests(this);
    // The page has closed before OfferReward was done.
    if (m_buttonClicked && BXPluginSocial::IsSocialLoggedIn() && IsRewardDue()) {
        m_buttonClicked = false;
        DialogSystem::Instance()->EnqueuePage(DialogPageIdentifier::facebook_login_confirm);
    }
    Component::OnDisable();
}

void FacebookButtonHandler::ShowState(bool isLoggedIn) {
    if (m_logInText) m_logInText->SetActive(!isLoggedIn);
    if (m_logOutText) m_logOutText->SetActive(isLoggedIn);
}

void FacebookButtonHandler::Click() {
    if (BXPluginSocial::IsSocialLoggedIn()) return BXPluginSocial::Logout();
    m_buttonClicked = true;
    BXPluginSocial::Login();
}

void FacebookButtonHandler::Event_OnSocialLoginSuccess(BXSocialUser& user) {
    if (user.network != BXSocialNetworkType::Facebook) return;
    DialogSystem& dialogs = *DialogSystem::Instance();
    bool& isHandled = Engine::State<SocialLoginState>().s_loginHandled;
    if (!std::exchange(isHandled, true) && !m_buttonClicked && IsRewardDue())
        dialogs.EnqueuePage(DialogPageIdentifier::facebook_login_confirm);
    ShowState(true);
    if (Owner().IsActiveInHierarchy()) {
        StartRoutine(OfferReward());
    } else if (m_buttonClicked && IsRewardDue()) {
        dialogs.EnqueuePage(DialogPageIdentifier::facebook_login_confirm);
        m_buttonClicked = false;
    }
}

Routine FacebookButtonHandler::OfferReward() {
    co_await Seconds(secondsToReward);
    m_buttonClicked = false;
    if (IsRewardDue()) DialogSystem::Instance()->ShowPage(DialogPageIdentifier::facebook_login_confirm);
}

void FacebookButtonHandler::Event_OnSocialLogoutSuccess(BXSocialUser& user) {
    if (user.network != BXSocialNetworkType::Facebook) return;
    ShowState(false);
    Owner().SetActive(true);
}

} // namespace Zephrun
