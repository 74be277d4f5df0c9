#pragma once

#include "publisher/adverts/MarovoSDKAD.h"
#include "publisher/events/MarovoSDKEvent.h"
#include "publisher/payments/MarovoSDKCryption.h"
#include "publisher/payments/MarovoSDKPay.h"
#include "publisher/session/MarovoSDKInit.h"
#include "publisher/session/MarovoSDKUtil.h"

namespace Zephrun {

// The game's entry point to the publisher's SDK: the login, and the services that start after it.
class MarovoPlugin {
public:
    using Action = std::function<void()>;

    static MarovoPlugin& Instance() { return Engine::State<MarovoPlugin>(); }

    // Only the first call has an effect; its callbacks cannot be replaced.
    void Init(Action loginSuccess, Action loginoutSuccess, Action loginError);
    void ShowLogin();
    // For development machines, which have no SDK.
    void ShowEditorLogin() { LoginError(); }
    void InitEditorSuccess() {}
    void StartToFetchAd(bool haveBanner, bool haveInterstitial, bool haveReward, float waitTime, bool banner,
                        int32_t bannerWidth, int32_t bannerHeight);

    // True once a login has succeeded in this process. A logout does not reset it.
    bool IsLoginSucess() const { return GameLoginSuccess; }
    // True once the game has shown its first menu page.
    bool IsInitFinish() const { return InitFinish; }
    void SetInitFinish() { InitFinish = true; }

private:
    void LoginSuccess();
    void LoginoutSuccess();
    void LoginError();

    bool InitOnces = true;
    bool InitFinish = false;
    bool GameLoginSuccess = false;
    Action OnLoginSuccess;
    Action OnLoginoutSuccess;
    Action OnLoginError;
    Ref<MarovoSDKInit> m_init;
    Ref<MarovoSDKAD> m_ad;
    Ref<MarovoSDKPay> m_pay;
    Ref<MarovoSDKUtil> m_util;
    Ref<MarovoSDKEvent> m_event;
    Ref<MarovoSDKCryption> m_cryption;
};

} // namespace Zephrun
