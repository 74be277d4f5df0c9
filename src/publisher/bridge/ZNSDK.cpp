#include "publisher/bridge/ZNSDK.h"

#include "publisher/bridge/ZNSDKBehaviour.h"

namespace Zephrun {

void ZNSDK::Init() {
    if (cssdkObj) return;
    Object& object = Object::Make("ZNSdk");
    Scenes::Keep(object);
    cssdkObj = &object;
    object.Add<ZNSDKBehaviour>();
    m_vessaCallImpl = JavaClass::Load("com.marovoplay.vessaCall.VessaCallImpl").StaticField("vessaCall");
}

void ZNSDK::SetListener(Listener loginSuccess, Listener logoutSuccess, Listener loginError) {
    onloginSuccessAction = std::move(loginSuccess);
    onlogoutSuccessAction = std::move(logoutSuccess);
    onloginErrorAction = std::move(loginError);
    m_vessaCallImpl.Call("setLoginListener");
}

} // namespace Zephrun
