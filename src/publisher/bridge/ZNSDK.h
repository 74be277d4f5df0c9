#pragma once

#include "core/Platform.h"
#include "platform/java/JavaObject.h"
#include "platform/objects/Engine.h"

#include <functional>
#include <string>

namespace Zephrun {

// Every call into the publisher's SDK goes through this object, by the Java method's name; the answers come
// back as messages to ZNSDKBehaviour, which hands them to the listeners kept here. Without a Java side the
// calls do nothing and their results are empty. Payment and advert calls join with their subsystems.
class ZNSDK {
public:
    using Listener = std::function<void(const std::string& message)>;

    static ZNSDK& Instance() { return Engine::State<ZNSDK>(); }

    // Once: makes the persistent object "ZNSdk" that the answers are sent to, and finds the Java side.
    void Init();

    void SetListener(Listener loginSuccess, Listener logoutSuccess, Listener loginError);
    void showLogin() const { m_vessaCallImpl.Call("showLogin"); }
    std::string getConfigKeys() const { return m_vessaCallImpl.Call<std::string>("getConfigKeys"); }
    void initAliyunParameter(const std::string& endpoint, const std::string& keyId,
                             const std::string& secret) const {
        m_vessaCallImpl.Call("initAliyunParameter", endpoint, keyId, secret);
    }
    std::string getPhoneNotchInfo() const { return m_vessaCallImpl.Call<std::string>("getPhoneNotchInfo"); }
    void setExitWindowListen(Listener listener) { onExitAction = std::move(listener); }
    void DispayExit() const { m_vessaCallImpl.Call("dispayExit"); }
    void showTipView() const { m_vessaCallImpl.Call("showTipView"); }
    void customizeEvent(int32_t eventId, const std::string& json) const {
        m_vessaCallImpl.Call("customizeEvent", eventId, json);
    }
    void showPrivacyAgreement(const std::string& page) const {
        m_vessaCallImpl.Call("showPrivacyAgreement", page);
    }
    void setPermissionsManagement() const { m_vessaCallImpl.Call("setPermissionsManagement"); }
    void goToWeb(const std::string& address, int32_t ratio) const {
        m_vessaCallImpl.Call("goToWeb", address, ratio);
    }
    void postErrorLog(const std::string& text) const { m_vessaCallImpl.Call("postErrorLog", text); }
    void screenshot(const std::string& path) const { m_vessaCallImpl.Call("getCaptureCompleted", path); }

    bool bIsCollcetLog = true; // errors in the log are posted to the SDK
    Listener onloginSuccessAction;
    Listener onloginErrorAction;
    Listener onlogoutSuccessAction;
    Listener onExitAction;

private:
    Ref<Object> cssdkObj;
    JavaObject m_vessaCallImpl;
};

} // namespace Zephrun
