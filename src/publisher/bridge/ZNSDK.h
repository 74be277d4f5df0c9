/*
 * Declares the bridge between the game and the publisher's Java SDK. Calls go out through
 * `vessaCallImpl`, and most return nothing. What the SDK has to say later comes back as a text
 * message, which ZNSDKBehaviour hands to the listener field for it. There is one field per
 * purpose, so setting a listener replaces the one before, and a message whose field is empty is
 * dropped. Simple calls are written out here, and two macros generate further ones from a list.
 */
#pragma once

#include "core/Platform.h"
#include "platform/java/JavaObject.h"
#include "platform/objects/Engine.h"

#include <functional>
#include <string>

namespace Zephrun {

// The bridge to the publisher's SDK. It calls Java methods by name. Replies arrive as messages at
// ZNSDKBehaviour, which forwards them to the listeners stored here. If there is no Java side, calls do
// nothing and return empty results. The Java methods that do nothing on this platform have no operation.
class ZNSDK {
public:
    using Listener = std::function<void(const std::string& message)>;
    using Text = std::string_view;

    // The engine's state holds the one bridge, so the listeners and the Java object are shared by
    // all callers.
    static ZNSDK& Instance() { return Engine::State<ZNSDK>(); }

    // Creates the persistent object "ZNSdk", which receives the SDK's messages, and looks up the Java side.
    // Later calls do nothing.
    void Init();

    // --- Login and session ---
    void SetListener(Listener loginSuccess, Listener logoutSuccess, Listener loginError);
    void showLogin() const { vessaCallImpl.Call("showLogin"); }
    // This call and the next return their text directly, without a listener.
    std::string getConfigKeys() const { return vessaCallImpl.Call<std::string>("getConfigKeys"); }
    std::string getPhoneNotchInfo() const { return vessaCallImpl.Call<std::string>("getPhoneNotchInfo"); }
    // Only stores the listener; Java is not told. The message isExitWindow triggers it.
    void setExitWindowListen(Listener listener) { onExitAction = std::move(listener); }
    void DispayExit() const { vessaCallImpl.Call("dispayExit"); }
    void showTipView() const { vessaCallImpl.Call("showTipView"); }
    void cancelAccountData(Listener answer);

    // --- Adverts ---
    void initAd(Text serverId, Listener loadSuccess, Listener loadFail);
    // Only stores the listener. It receives the adStatus messages for adverts of every type, so it
    // has to tell them apart by the content, as MarovoSDKAD::OnAdCallBack does with `ad_type`.
    void SetAdListener(Listener listener) { onadFeedBackAction = std::move(listener); }
    void fetchBannerAd(Text positionId, Text adId) const {
        vessaCallImpl.Call("fetchBannerAd", positionId, adId);
    }
    // Uses the same Java name as the overload above. The two extra numbers are what sets the calls
    // apart.
    void fetchBannerAd(Text positionId, Text adId, int32_t width, int32_t height) const {
        vessaCallImpl.Call("fetchBannerAd", positionId, adId, width, height);
    }
    void isShowBannerAd(bool isShown, Text positionId) const {
        vessaCallImpl.Call("isShowBannerAd", isShown, positionId);
    }
    void showBannerAd(int32_t location, Text positionId) const {
        vessaCallImpl.Call("showBannerAd", location, positionId);
    }
    void fetchInterAd(Text positionId, Text adId) const {
        vessaCallImpl.Call("fetchInterAd", positionId, adId);
    }
    // The sub type is passed as a third text, again under the same Java name.
    void fetchInterAd(Text positionId, Text adId, Text subTypeId) const {
        vessaCallImpl.Call("fetchInterAd", positionId, adId, subTypeId);
    }
    void showInterAd(Text positionId) const { vessaCallImpl.Call("showInterAd", positionId); }
    void showInterAd(Text positionId, Text subTypeId) const {
        vessaCallImpl.Call("showInterAd", positionId, subTypeId);
    }
    void fetchRewardAd(Text positionId, Text adId) const {
        vessaCallImpl.Call("fetchRewardAd", positionId, adId);
    }
    void showRewardAd(Text positionId) const { vessaCallImpl.Call("showRewardAd", positionId); }

    // --- Payments ---
    void setPayListener(Listener success, Listener fail, Listener cancel, Listener paying);
    // Unlike setPayListener, this and the next overload only change the stored listeners and do
    // not call Java.
    void SetPayVerifyListener(Listener success, Listener fail, Listener cancel, Listener paying);
    void SetPayVerifyListener(Listener success, Listener fail);
    // Returns nothing, so a result can reach the game only as a message. The payment messages go
    // to the four `onpayverify` listeners and are dropped while these are empty, so set them
    // first. The arguments are passed to Java in the order of the parameters. Many neighbours
    // share a type, and the compiler does not notice if two of them are swapped.
    void launchPay(Text iapId, Text cpOrderId, Text extraParams, int32_t realCurrencyAmount,
                   Text realCurrencyType, int32_t serverId, Text roleId, Text cpOpenId, Text roleName,
                   int32_t roleCreateTime, int32_t roleLevel, int32_t vipLevel, Text paymentType,
                   Text goodsName) const {
        vessaCallImpl.Call("launchPay", iapId, cpOrderId, extraParams, realCurrencyAmount, realCurrencyType,
                           serverId, roleId, cpOpenId, roleName, roleCreateTime, roleLevel, vipLevel,
                           paymentType, goodsName);
    }

    // --- The publisher's pages ---
    void showPrivacyAgreement(Text page) const { vessaCallImpl.Call("showPrivacyAgreement", page); }
    void setPermissionsManagement() const { vessaCallImpl.Call("setPermissionsManagement"); }
    void goToWeb(Text address, int32_t ratio) const { vessaCallImpl.Call("goToWeb", address, ratio); }
    void oppoLeisure() const { vessaCallImpl.Call("oppoLeisure"); }

    // --- Logs ---
    void initAliyunParameter(Text endpoint, Text keyId, Text secret) const {
        vessaCallImpl.Call("initAliyunParameter", endpoint, keyId, secret);
    }
    void sendAliyun(Text project, Text logstore, Text topic, Text source, Text json) const {
        vessaCallImpl.Call("sendAliyun", project, logstore, topic, source, json);
    }
    void customizeEvent(int32_t eventId, Text json) const {
        vessaCallImpl.Call("customizeEvent", eventId, json);
    }
    // Passes the text on in full. The limit on its length is applied by
    // ZNSDKBehaviour::HandleMessage, not here.
    void postErrorLog(Text text) const { vessaCallImpl.Call("postErrorLog", text); }
    // Tells the SDK that the picture it asked for has been written to `path`, so the file must be
    // complete before this call.
    void screenshot(Text path) const { vessaCallImpl.Call("getCaptureCompleted", path); }

    // HandleMessage checks this for each log line. While it is false, lines are not remembered for
    // the comparison with the next one either.
    bool bIsCollcetLog = true; // whether logged errors are posted to the SDK
    void setIsOpenCollcetLog(bool isOn) { bIsCollcetLog = isOn; }

    // --- Methods with several listeners ---
    void SetShareListener(Listener success, Listener cancel, Listener error);
    void setLoaderListener(Listener success, Listener fail);
    void setSensorListener(Listener gravity, Listener gyroscope);
    void startVerifyActivity(Listener success, Listener fail);
    void idCardVerification(Text name, Text number, Listener verified, Listener fail);
    // Only stores the listener, for the message is_first_run.
    void SetIsFirstRun(Listener listener) { onIs_first_run = std::move(listener); }

// Generates a const method that passes its arguments to one Java method and returns the answer at
// once. The `requires` clause fixes the number of arguments: with a count of 2, a call with one or
// three does not compile. The types are not fixed. They are deduced and reach Call as the caller
// wrote them.
#define SDK_CALL(operation, method, Result, count)                                                           \
    template <class... Values>                                                                               \
    requires(sizeof...(Values) == count) Result operation(const Values&... values)                           \
    const { return vessaCallImpl.Call<Result>(method, values...); }
// Generates a method for a call that is answered by a message. `listener` is the name of the field
// that keeps the answer's listener, and it is filled before Java is called. Neither the number nor
// the types of the other arguments are checked here.
#define SDK_REQUEST(operation, method, listener)                                                             \
    template <class... Values>                                                                               \
    void operation(Listener answer, const Values&... values) {                                               \
        listener = std::move(answer);                                                                        \
        vessaCallImpl.Call(method, values...);                                                               \
    }
#include "publisher/bridge/ZNSDKCalls.inc"

private:
    // ZNSDKBehaviour picks the listeners below by pointer to member, which needs access to the
    // private fields.
    friend class ZNSDKBehaviour;

    // A listener stays set after it has been called, so it can run several times until another one
    // replaces it. Both onLoginSuccess and loginSuccess lead to this one.
    Listener onloginSuccessAction;
    Listener onloginErrorAction;
    Listener onadFeedBackAction;
    Listener onlogoutSuccessAction;
    Listener onExitAction;
    // Called for paySuccess, onPayVerifySuccess and an order_id that is not empty. In the last
    // case the text is the id.
    Listener onpayverifySuccess;
    // Called for payFail, onPayVerifyFail and an empty order_id, so it has to cope with an empty
    // text.
    Listener onpayverifyFail;
    Listener onpayverifyCancel;
    Listener onpayverifyPaying;
    Listener onLoad_ad_config_success;
    Listener onLoad_ad_config_fail;
    Listener onCancelAccountDataCallback;
    Listener onshareSuccess;
    Listener onshareCancel;
    Listener onshareError;
    Listener onloaderSuccess;
    Listener onloaderFail;
    Listener ongetFriendsListAction;
    Listener onGravityMsgListion;
    Listener onGyroscopeMsgListion;
    Listener onLocationData;
    // Receives both photoAlbumSuccess and photoAlbumError, with nothing but the text to tell them
    // apart.
    Listener onPHOTO_Msg_Action;
    // Shared by pushMsg, pushToken and pushErrorMsg. The name of the message is not passed on.
    Listener PUSH_MSG;
    Listener onIs_first_run;
    Listener OnGetHotUpdateConfig;
    Listener onVerifyResultAction;
    Listener onStartVerify_Success;
    Listener onStartVerify_Failed;
    Listener onVerifyIDCardCallback;
    Listener onVerifyIDCardFailed;
    Listener onRemainingTimeCallback;
    Listener onRealNameResultCallback;
    Listener onGetABTestVersionCallBack;
    Listener onShareCallBack;
    Listener onrequestPermissionCallBack;
    // The object that carries ZNSDKBehaviour. Init does nothing once this is set.
    Ref<Object> cssdkObj;
    // The Java object behind every call. Init fills it, so Init must come before the first call
    // that is meant to reach Java.
    JavaObject vessaCallImpl;
};

} // namespace Zephrun
