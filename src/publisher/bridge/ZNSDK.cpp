/*
 * Implements the calls of the bridge that have to store listeners, and the setup that connects it
 * to Java. The setters move their listeners into the fields first and call Java afterwards, so
 * that a reply finds its listener in place. ZNSDKBehaviour later reads the same fields when a
 * message comes in. Init has to run first, because it creates the receiver of the messages and
 * fetches the Java object that the calls go to.
 */
#include "publisher/bridge/ZNSDK.h"

#include "publisher/bridge/ZNSDKBehaviour.h"

namespace Zephrun {

void ZNSDK::Init() {
    // The stored object also serves as the mark that the setup is done. Without this check a
    // second call would create a second receiver.
    if (cssdkObj) return;
    Object& object = Object::Make("ZNSdk");
    // The object has to outlive a change of scene, or later replies would have no receiver.
    Scenes::MakePersistent(object);
    cssdkObj = &object;
    object.Add<ZNSDKBehaviour>();
    vessaCallImpl = JavaClass::Load("com.marovoplay.vessaCall.VessaCallImpl").StaticField("vessaCall");
}

// The three listeners have the same type, so the compiler does not notice if they are swapped.
// Logout comes before the login error here.
void ZNSDK::SetListener(Listener loginSuccess, Listener logoutSuccess, Listener loginError) {
    onloginSuccessAction = std::move(loginSuccess);
    onlogoutSuccessAction = std::move(logoutSuccess);
    onloginErrorAction = std::move(loginError);
    vessaCallImpl.Call("setLoginListener");
}

void ZNSDK::cancelAccountData(Listener answer) {
    onCancelAccountDataCallback = std::move(answer);
    vessaCallImpl.Call("cancelAccountData");
}

void ZNSDK::initAd(Text serverId, Listener loadSuccess, Listener loadFail) {
    onLoad_ad_config_success = std::move(loadSuccess);
    onLoad_ad_config_fail = std::move(loadFail);
    vessaCallImpl.Call("initAd", serverId);
}

void ZNSDK::setPayListener(Listener success, Listener fail, Listener cancel, Listener paying) {
    // Stores the four listeners through the overloads below. The only thing added here is the
    // registration with Java.
    SetPayVerifyListener(std::move(success), std::move(fail), std::move(cancel), std::move(paying));
    vessaCallImpl.Call("setPayListener");
}

// Leaves the listeners for `cancel` and `paying` as they are.
void ZNSDK::SetPayVerifyListener(Listener success, Listener fail) {
    onpayverifySuccess = std::move(success);
    onpayverifyFail = std::move(fail);
}

void ZNSDK::SetPayVerifyListener(Listener success, Listener fail, Listener cancel, Listener paying) {
    SetPayVerifyListener(std::move(success), std::move(fail));
    onpayverifyCancel = std::move(cancel);
    onpayverifyPaying = std::move(paying);
}

void ZNSDK::SetShareListener(Listener success, Listener cancel, Listener error) {
    onshareSuccess = std::move(success);
    onshareCancel = std::move(cancel);
    onshareError = std::move(error);
    vessaCallImpl.Call("setOnShareListener");
}

void ZNSDK::setLoaderListener(Listener success, Listener fail) {
    onloaderSuccess = std::move(success);
    onloaderFail = std::move(fail);
    vessaCallImpl.Call("setLoaderListener");
}

void ZNSDK::setSensorListener(Listener gravity, Listener gyroscope) {
    onGravityMsgListion = std::move(gravity);
    onGyroscopeMsgListion = std::move(gyroscope);
    vessaCallImpl.Call("setSensorListener");
}

void ZNSDK::startVerifyActivity(Listener success, Listener fail) {
    onStartVerify_Success = std::move(success);
    onStartVerify_Failed = std::move(fail);
    vessaCallImpl.Call("startVerifyActivity");
}

void ZNSDK::idCardVerification(Text name, Text number, Listener verified, Listener fail) {
    onVerifyIDCardCallback = std::move(verified);
    onVerifyIDCardFailed = std::move(fail);
    vessaCallImpl.Call("idCardVerification", name, number);
}

} // namespace Zephrun
