#pragma once

#include "platform/log/Console.h"
#include "publisher/bridge/ZNSDK.h"

namespace Zephrun {

// Receives the messages of the publisher's SDK, one method per message name. It also posts the game's logged
// errors to the SDK.
class ZNSDKBehaviour : public Component {
    REFLECTED
public:
    static ZNSDKBehaviour* Instance() { return Engine::State<Ref<ZNSDKBehaviour>>().Get(); }

    // Handles one log line. Errors are posted to the SDK, unless they repeat the previous line.
    void HandleMessage(const std::string& logString, const std::string& logStackTrace, Console::Kind logType);

protected:
    void OnCreate() override;
    void OnDestroy() override;

private:
    using Message = const std::string&;

    // Calls the listener. The message is dropped if no listener is set.
    static void Notify(ZNSDK::Listener ZNSDK::*listener, Message message);

    void onLoginSuccess(Message message) { Notify(&ZNSDK::onloginSuccessAction, message); }
    void loginSuccess(Message message) { Notify(&ZNSDK::onloginSuccessAction, message); }
    void loginError(Message message) { Notify(&ZNSDK::onloginErrorAction, message); }
    void logoutSuccess(Message message) { Notify(&ZNSDK::onlogoutSuccessAction, message); }
    void isExitWindow(Message message) { Notify(&ZNSDK::onExitAction, message); }
    void cancelAccountDataCallback(Message message) { Notify(&ZNSDK::onCancelAccountDataCallback, message); }
    void load_ad_config_success(Message message) { Notify(&ZNSDK::onLoad_ad_config_success, message); }
    void load_ad_config_fail(Message message) { Notify(&ZNSDK::onLoad_ad_config_fail, message); }
    void adStatus(Message message) { Notify(&ZNSDK::onadFeedBackAction, message); }
    void paySuccess(Message message) { Notify(&ZNSDK::onpayverifySuccess, message); }
    void onPayVerifySuccess(Message message) { Notify(&ZNSDK::onpayverifySuccess, message); }
    void payFail(Message message) { Notify(&ZNSDK::onpayverifyFail, message); }
    void onPayVerifyFail(Message message) { Notify(&ZNSDK::onpayverifyFail, message); }
    void payCancel(Message message) { Notify(&ZNSDK::onpayverifyCancel, message); }
    void paying(Message message) { Notify(&ZNSDK::onpayverifyPaying, message); }
    // An empty id means that the order failed.
    void order_id(Message id) {
        Notify(id.empty() ? &ZNSDK::onpayverifyFail : &ZNSDK::onpayverifySuccess, id);
    }
    // The SDK asks for a screenshot.
    // PENDING: ZNSDKBehaviour. Must write the PNG file and report it through ZNSDK::screenshot.
    void getCapture(Message /*filePath*/) {}

    // The SDK may send these messages, but the game ignores them.
    void onLogoutSuccess(Message) {}
    void onLogoutFailed(Message) {}
    void getSubscriptionList(Message) {}
    // PENDING: ZNSDK, ZNSDKBehaviour. Each of the following handlers must call its listener in ZNSDK.
    void shareSuccess(Message) {}
    void shareCancel(Message) {}
    void shareError(Message) {}
    void loaderSuccess(Message) {}
    void loaderFail(Message) {}
    void getFriendsList(Message) {}
    void gravityMsg(Message) {}
    void gyroscopeMsg(Message) {}
    void locationMsg(Message) {}
    void photoAlbumSuccess(Message) {}
    void photoAlbumError(Message) {}
    void pushMsg(Message) {}
    void pushToken(Message) {}
    void pushErrorMsg(Message) {}
    void is_first_run(Message) {}
    void getHotUpdateConfigCallback(Message) {}
    void verifyResultCallback(Message) {}
    void startVerifyActivityCallback(Message) {}
    void startVerifyActivityFailed(Message) {}
    void verifyIDCardCallback(Message) {}
    void verifyIDCardFailed(Message) {}
    void remainingTimeCallback(Message) {}
    void realNameResultCallback(Message) {}
    void getABTestVersionCallBack(Message) {}
    void VESSA_SHARE_CALLBACK(Message) {}
    void permissionRequestResult(Message) {}

    int m_listener = 0;
    std::string lastLogString;
    std::string lastLogStackTrace;
    Console::Kind lastLogType = Console::Kind::Log;
};

} // namespace Zephrun
