#include "publisher/session/MarovoPlugin.h"

namespace Zephrun {

void MarovoPlugin::Init(Action loginSuccess, Action loginoutSuccess, Action loginError) {
    if (!std::exchange(InitOnces, false)) return;
    m_ad = &MarovoSDKAD::Instance();
    m_pay = &MarovoSDKPay::Instance();
    m_cryption = &MarovoSDKCryption::Instance();
    m_util = &MarovoSDKUtil::Instance();
    m_event = &MarovoSDKEvent::Instance();
    OnLoginSuccess = std::move(loginSuccess);
    OnLoginoutSuccess = std::move(loginoutSuccess);
    OnLoginError = std::move(loginError);
    m_init = &MarovoSDKInit::Instance();
    m_init->InitListener([this] { LoginSuccess(); }, [this] { LoginoutSuccess(); }, [this] { LoginError(); });
    for (const Component* part : std::initializer_list<const Component*>{
             m_util.Get(), m_cryption.Get(), m_pay.Get(), m_ad.Get(), m_event.Get()}) {
        part->Owner().SetParent(&m_init->Owner());
    }
}

void MarovoPlugin::ShowLogin() {
    if (m_init) m_init->ShowLogin();
}

void MarovoPlugin::StartToFetchAd(bool haveBanner, bool haveInterstitial, bool haveReward, float waitTime,
                                  bool banner, int32_t bannerWidth, int32_t bannerHeight) {
    if (m_ad)
        m_ad->StartToFetchAd(haveBanner, haveInterstitial, haveReward, waitTime, banner, bannerWidth,
                             bannerHeight);
}

// Only the first login initialises the services. Later ones only update the identity in MarovoSDKInit.
void MarovoPlugin::LoginSuccess() {
    if (std::exchange(GameLoginSuccess, true)) return;
    m_util->InitData();
    m_cryption->InitData();
    m_event->InitData();
    m_ad->InitData();
    m_pay->InitData();
    if (OnLoginSuccess) OnLoginSuccess();
}

void MarovoPlugin::LoginoutSuccess() {
    if (OnLoginoutSuccess) OnLoginoutSuccess();
}

void MarovoPlugin::LoginError() {
    if (OnLoginError)
        OnLoginError();
    else
        ShowLogin();
}

} // namespace Zephrun
