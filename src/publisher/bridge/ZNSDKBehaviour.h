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
    // The SDK asks for a PNG file of the screen. The path starts at the folder above the device's "Android"
    // folder.
    void getCapture(Message filePath) { StartRoutine(CaptureScreenshot2(filePath)); }
    Routine CaptureScreenshot2(std::string filePath);

    // The SDK may send these messages, but the game ignores them.
    void onLogoutSuccess(Message) {}
    void onLogoutFailed(Message) {}
    void getSubscriptionList(Message) {}

    // The game sets no listener for these.
    void shareSuccess(Message message) { Notify(&ZNSDK::onshareSuccess, message); }
    void shareCancel(Message message) { Notify(&ZNSDK::onshareCancel, message); }
    void shareError(Message message) { Notify(&ZNSDK::onshareError, message); }
    void loaderSuccess(Message message) { Notify(&ZNSDK::onloaderSuccess, message); }
    void loaderFail(Message message) { Notify(&ZNSDK::onloaderFail, message); }
    void getFriendsList(Message message) { Notify(&ZNSDK::ongetFriendsListAction, message); }
    void gravityMsg(Message message) { Notify(&ZNSDK::onGravityMsgListion, message); }
    void gyroscopeMsg(Message message) { Notify(&ZNSDK::onGyroscopeMsgListion, message); }
    void locationMsg(Message message) { Notify(&ZNSDK::onLocationData, message); }
    void photoAlbumSuccess(Message message) { Notify(&ZNSDK::onPHOTO_Msg_Action, message); }
    void photoAlbumError(Message message) { Notify(&ZNSDK::onPHOTO_Msg_Action, message); }
    void pushMsg(Message message) { Notify(&ZNSDK::PUSH_MSG, message); }
    void pushToken(Message message) { Notify(&ZNSDK::PUSH_MSG, message); }
    void pushErrorMsg(Message message) { Notify(&ZNSDK::PUSH_MSG, message); }
    void is_first_run(Message message) { Notify(&ZNSDK::onIs_first_run, message); }
    void getHotUpdateConfigCallback(Message message) { Notify(&ZNSDK::OnGetHotUpdateConfig, message); }
    void verifyResultCallback(Message message) { Notify(&ZNSDK::onVerifyResultAction, message); }
    void startVerifyActivityCallback(Message message) { Notify(&ZNSDK::onStartVerify_Success, message); }
    void startVerifyActivityFailed(Message message) { Notify(&ZNSDK::onStartVerify_Failed, message); }
    void verifyIDCardCallback(Message message) { Notify(&ZNSDK::onVerifyIDCardCallback, message); }
    void verifyIDCardFailed(Message message) { Notify(&ZNSDK::onVerifyIDCardFailed, message); }
    void remainingTimeCallback(Message message) { Notify(&ZNSDK::onRemainingTimeCallback, message); }
    void realNameResultCallback(Message message) { Notify(&ZNSDK::onRealNameResultCallback, message); }
    void getABTestVersionCallBack(Message message) { Notify(&ZNSDK::onGetABTestVersionCallBack, message); }
    void VESSA_SHARE_CALLBACK(Message message) { Notify(&ZNSDK::onShareCallBack, message); }
    void permissionRequestResult(Message message) { Notify(&ZNSDK::onrequestPermissionCallBack, message); }

    int m_listener = 0;
    std::string lastLogString;
    std::string lastLogStackTrace;
    Console::Kind lastLogType = Console::Kind::Log;
};

} // namespace Zephrun
